#pragma once

#include <cstdint>
#include <string>

/// Where the recordings of a conference go: a folder named after the conference, below the application's,
/// with the files meeting_1, meeting_2 and so on. Logic thread only.
class RecordFolder {
public:
    static constexpr char kTempExtension[] = ".tmp";
    static constexpr char kExtension[] = ".mp4";

    /// The folder is named with these and the present time when it is first needed.
    void SetConfInfo(const std::string& subject, const std::string& confId);
    const std::string& GetSubject() const { return m_subject; }
    const std::string& GetConfId() const { return m_confId; }

    /// With a separator at its end; made when it is missing. Empty when that fails, with the reason in
    /// GetError.
    std::string GetPath(const std::string& root);
    /// The next file without its extension. Never one that exists.
    std::string NextFile(const std::string& root);
    int GetError() const { return m_error; }

    /// Has the next recording begin a new folder.
    void Clear();

private:
    std::string MakeFolder(const std::string& root, const std::string& subject);
    void ReportFolderNameSpecialChars() const;

    std::string m_subject;
    std::string m_confId;
    uint64_t m_confInfoTime = 0;
    std::string m_name;
    uint32_t m_lastNumber = 0;
    int m_error = 0;
};

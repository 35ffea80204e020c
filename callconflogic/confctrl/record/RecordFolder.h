#pragma once

#include <cstdint>
#include <string>

/// The folder for the recordings of a conference. It lies in the application's folder, is named after the
/// conference, and has the files meeting_1, meeting_2 and so on. Logic thread only, except NextFile.
class RecordFolder {
public:
    static constexpr char kTempExtension[] = ".tmp";
    static constexpr char kExtension[] = ".mp4";

    /// When the folder is first needed, it is named after the latest of these values and the time at which
    /// they came.
    void SetConfInfo(const std::string& subject, const std::string& confId);
    const std::string& GetSubject() const { return m_subject; }
    const std::string& GetConfId() const { return m_confId; }
    uint64_t GetConfInfoTime() const { return m_confInfoTime; }  ///< the folder's name begins with it

    /// The path of the next file, without its extension. There is no such file yet. The folder is created if
    /// it is missing. Empty if that fails; GetError tells why. This waits for the disk, so a thread of its
    /// own calls it, on a copy of the folder.
    std::string NextFile(const std::string& root);
    int GetError() const { return m_error; }
    /// Keeps what NextFile has found on a copy.
    void TakePlace(RecordFolder found);
    bool HasFolder() const { return !m_name.empty(); }

    /// The next recording begins a new folder.
    void Clear();

private:
    std::string GetPath(const std::string& root);
    std::string MakeFolder(const std::string& root, const std::string& subject);
    void ReportFolderNameSpecialChars() const;

    std::string m_subject;
    std::string m_confId;
    uint64_t m_confInfoTime = 0;
    std::string m_name;
    bool m_hasSubject = true;  // in its name
    std::string m_root;        // of the last file
    uint32_t m_lastNumber = 0;
    int m_error = 0;
};

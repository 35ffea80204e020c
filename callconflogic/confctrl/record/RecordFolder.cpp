#include "confctrl/record/RecordFolder.h"

#include <algorithm>
#include <cctype>
#include <filesystem>
#include <utility>

#include "oko_os_adapter/vesk.h"
#include "qvo/sdk/recording.h"
#include "telemetry/UtEventNotify.h"
#include "telemetry/UtState.h"
#include "util/CopyBeginning.h"
#include "util/Log.h"
#include "util/Path.h"
#include "util/PublicUtil.h"

namespace {

constexpr uint32_t kFolderMode = 0700;  // only the user may read what was said
// In bytes.
constexpr size_t kLongestName = 255;  // on most file systems
constexpr size_t kLongestPath = sizeof(QVOSDK::tagLocalRecordPathInfo::path) - 1;

/// Leaves out the characters that some file system does not allow in a name, and the one that separates names
/// in the history.
std::string ForFileName(std::string text) {
    constexpr std::string_view kForbidden = "\\/:*?\"<>|\x7f;";
    std::erase_if(text, [&](char c) { return kForbidden.find(c) != kForbidden.npos || (c >= 0 && c < ' '); });
    return text;
}

}  // namespace

void RecordFolder::SetConfInfo(const std::string& subject, const std::string& confId) {
    m_subject = ForFileName(subject);
    m_confId = ForFileName(confId);
    m_confInfoTime = VESK_GetSystemTime();
}

std::string RecordFolder::NextFile(const std::string& root) {
    const std::string folder = GetPath(root);
    if (folder.empty()) return {};
    if (std::exchange(m_root, root) != root) m_lastNumber = 0;
    for (;;) {
        const std::string file = folder + "meeting_" + std::to_string(++m_lastNumber);
        if (!VESK_IsFileExist(file + kTempExtension) && !VESK_IsFileExist(file + kExtension)) return file;
    }
}

std::string RecordFolder::GetPath(const std::string& root) {
    if (root.empty()) {
        LOG(Error) << "record path is empty";
        m_error = ENOENT;
        return {};
    }
    if (m_name.empty()) {
        m_name = MakeFolder(root, m_subject);
        m_hasSubject = !m_name.empty();
        if (!m_hasSubject) m_name = MakeFolder(root, "");
        if (m_name.empty()) return {};
    }
    const std::string path = std::filesystem::path(root) / m_name / "";
    if (path::MakeFolder(path, kFolderMode)) return path;  // the folder may have been removed since
    m_error = VESK_GetLastErr();
    LOG(Error) << "create RecordPath failed; errno: " << m_error;
    return {};
}

void RecordFolder::TakePlace(RecordFolder found) {
    if (m_hasSubject && !found.m_hasSubject) found.ReportFolderNameSpecialChars();
    UtEventNotify::State().hasSubject = found.m_hasSubject;
    // The conference may have been renamed during the search.
    found.m_subject = m_subject;
    found.m_confId = m_confId;
    found.m_confInfoTime = m_confInfoTime;
    *this = std::move(found);
}

void RecordFolder::Clear() {
    m_name.clear();
    m_lastNumber = 0;
    m_hasSubject = true;
    UtEventNotify::State().hasSubject = 1;
}

/// Returns the name of the folder, or an empty text if it cannot be created.
std::string RecordFolder::MakeFolder(const std::string& root, const std::string& subject) {
    const std::string timePrefix = PublicUtil::FormatTime(m_confInfoTime, "%Y%m%d %H.%M.%S ");
    const std::string idSuffix = " " + m_confId;
    // The application gets the whole path, with a separator before and after the name.
    const size_t longest = std::min(kLongestName, kLongestPath - std::min(kLongestPath, root.size() + 2));
    const size_t maxSubjectLength = longest - std::min(longest, timePrefix.size() + idSuffix.size());
    const std::string name = timePrefix + std::string(Beginning(subject, maxSubjectLength)) + idSuffix;
    if (path::MakeOwnFolder(std::filesystem::path(root) / name, kFolderMode)) return name;
    m_error = VESK_GetLastErr();
    LOG(Error) << "create RecordPath failed; errno: " << m_error;
    return {};
}

void RecordFolder::ReportFolderNameSpecialChars() const {
    std::string special;
    std::ranges::copy_if(m_subject, std::back_inserter(special),
                         [](char c) { return c >= 0 && !std::isalnum(static_cast<unsigned char>(c)); });
    UtEventNotify::AddUtEventSpecialCharstrInMakedirFail(special);
}

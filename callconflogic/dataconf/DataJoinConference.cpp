// DataJoinService: describes the conference to the library, which creates it.

#include <cerrno>
#include <cstdint>
#include <cstdlib>
#include <optional>

#include "dataconf/DataConfSDKWrapper.h"
#include "dataconf/DataConference.h"
#include "dataconf/ShareFollower.h"
#include "devicemgr/DeviceManager.h"
#include "nmxadaptor/NMXAdaptor.h"
#include "qvo/sdk/meeting_info.h"
#include "telemetry/UtEventNotify.h"
#include "util/Copy.h"
#include "util/LogValues.h"
#include "util/Settings.h"

namespace {

// Reads the leading decimal digits and ignores what follows, so "1124abc" gives 1124. Empty text,
// text without a number, and values above 32 bits such as "4294967296" give nullopt.
std::optional<uint32_t> ToNumber(const std::string& text) {
    char* end = nullptr;
    // strtoull sets errno on overflow but does not clear it on success, so an old error would
    // otherwise make a good number look bad.
    errno = 0;
    const unsigned long long number = std::strtoull(text.c_str(), &end, 10);
    const bool isNumber = end != text.c_str() && errno == 0 && number <= UINT32_MAX;
    return isNumber ? std::optional(static_cast<uint32_t>(number)) : std::nullopt;
}

// Goes through the source once and appends to a new string, so the ampersands that it inserts are
// not escaped again.
std::string EscapeXml(const std::string& text) {
    std::string escaped;
    for (const char c : text) {
        switch (c) {
            case '&':
                escaped += "&amp;";
                break;
            case '<':
                escaped += "&lt;";
                break;
            case '>':
                escaped += "&gt;";
                break;
            case '"':
                escaped += "&quot;";
                break;
            case '\'':
                escaped += "&apos;";
                break;
            default:
                escaped += c;
        }
    }
    return escaped;
}

/// How well this computer can encode and decode, if its model is known.
struct SpecialDevice {
    // While this is false, level has no meaning for the conference and goes only into the failure
    // report.
    bool isKnown = false;
    tagCPU_LEVEL level = CPU_LEVEL_NONE;
};

// Writes the result into conf and also returns it, because NewMultMediaConf reports it if the
// conference cannot be made.
SpecialDevice JudgeRenderBus(DataConfNewInfo& conf) {
    SpecialDevice device;
    device.isKnown = DeviceManager::JudgeSpecialDevice(QVO_SPECIAL_DEVICE_CODING, &device.level);
    LOG(Info) << "judge special device render bus support:" << device.isKnown << " level:" << device.level;
    if (device.isKnown) {
        // A known computer of high level is not marked as special, but still gets level 2. Middle
        // gives special with level 1, and other levels give special with level 0. If the computer
        // is unknown, both fields keep their cleared values.
        conf.isSpecialDevice = device.level != CPU_LEVEL_HIGH;
        conf.specialDeviceLevel = device.level == CPU_LEVEL_HIGH     ? 2
                                  : device.level == CPU_LEVEL_MIDDLE ? 1
                                                                     : 0;
    }
    return device;
}

// Values from 0 to 3 are passed on. Others are logged and become 0, so the library does not get a
// type outside this range.
uint32_t ClientType() {
    constexpr int32_t kLastKnown = 3;
    const int32_t type = DeviceManager::GetInstance().GetWinClientType();
    if (type >= 0 && type <= kLastKnown) return type;
    LOG(Error) << "error type :" << type;
    return 0;
}

}  // namespace

/// Everything except the server, the abilities of this computer and the description of the user.
DataConfNewInfo DataJoinService::DescribeConf() const {
    constexpr uint32_t kUserIdOffset = 65536;
    constexpr uint32_t kSeveralSites = 1;
    constexpr uint32_t kOneSite = 8;
    constexpr uint32_t kCanBeControlled = 0x4000000;

    const DataConfInfo& join = Info();
    const DataConfSettings& settings = m_conf.settings;
    // The empty braces clear the record. The steps that follow in NewMultMediaConf rely on this,
    // because they leave their fields alone when they have nothing to set.
    DataConfNewInfo conf{};
    // Unlike ToNumber this does not reject large values but keeps their low 32 bits: "4294967301"
    // becomes 5. Text without a number becomes 0.
    conf.confId = static_cast<uint32_t>(std::strtoull(join.confId.c_str(), nullptr, 10));
    // "42" becomes 65578. A user id that is not a number becomes 65536, and only an empty one is
    // passed as 0.
    conf.userId = join.userid.empty() ? 0 : ToNumber(join.userid).value_or(0) + kUserIdOffset;
    conf.confType = join.siteTypeChar == "1" ? kSeveralSites : kOneSite;
    conf.capability = settings.canBeControlled ? kCanBeControlled : 0;
    COPY_FIELDS(conf, join, confText2, confText4, confText5, confText7, confText8, confText10, cascadeIdHigh,
                cascadeIdLow, confCtrlHandle, boolShowAnnotatorName, boolAnnotatorDynamicBackground,
                disable_D3D9_render, disable_increase_share_frame_rate, server_port_1, server_port_2,
                server_udp_port, server_tcp_port, sbcdomian, collaborateShare);
    // Cut to one byte less than the field, which leaves room for the terminating zero.
    CopyText(conf.confText3, join.confText3.substr(0, sizeof conf.confText3 - 1));
    conf.isVideoWithoutEngine = join.isVideoConf && join.confServerType == QVOSDK::CONF_SERVER_MCU;
    conf.isNmxConf = join.confServerType == QVOSDK::CONF_SERVER_NMX;
    // A thread number from the settings wins. If it is 0, the join data's limit switch reduces it
    // to one thread; without the switch, 0 is passed on.
    conf.threadNum = settings.threadNum == 0 && join.limitThreadSwitch != 0 ? 1 : settings.threadNum;
    conf.customThreadType = settings.customThreadType;
    // Collaborative sharing of kind 1 overrides the value from the join data.
    conf.dataConfParam3 = join.collaborateShare == 1 ? 1 : join.dataConfParam3;
    conf.mediaTransMode = ConfMediaTransMode();
    conf.enableH264Hardware = DeviceManager::GetInstance().GetEnableH264Hardware();
    conf.enableMagnification = DeviceManager::GetInstance().GetEnableMagCapture();
    conf.enableCollaborateShare = NMXAdaptor::RtcGetEnableCollaborateShare();
    conf.clientType = ClientType();
    return conf;
}

// Makes the conference but does not join it; JoinMultiMediaConf does that after setting the codec
// parameters. Returns false if the library reports an error or gives no handle.
bool DataJoinService::NewMultMediaConf(DataConfDataCallback callback) {
    constexpr uint32_t kOption = 0x801445;
    constexpr uint32_t kExtendedScreenShare = 0x80;

    const DataConfInfo& join = Info();
    const bool isScreenShareExtended = join.option & kExtendedScreenShare;
    DataConfNewInfo conf = DescribeConf();
    // Keeps what the library is told now. SetRemoteControlCapacity may change the setting later,
    // which does not alter a conference that exists.
    m_conf.canBeControlled = m_conf.settings.canBeControlled;
    const SpecialDevice device = JudgeRenderBus(conf);
    getConfInfoAddr(conf);
    // conf.userInfo points into this string, so it must live until oko_conf_new has returned.
    const std::string userInfo = getConfInfoUserInfo();
    if (!userInfo.empty()) {
        conf.userInfo = userInfo.c_str();
        // The length includes the terminating zero: 100 characters are passed as 101.
        conf.userInfoLength = static_cast<uint16_t>(userInfo.size() + 1);
    }

    // Of the option bits in the join data only the one for extended screen sharing is taken over:
    // 0x801445 becomes 0x8014C5.
    const uint32_t option = kOption | (isScreenShareExtended ? kExtendedScreenShare : 0);
    const std::string& localIp = GetSettings().localIp;
    LOG(Info) << "DataConfLog: confInfo.user_id : " << conf.userId << ", option:" << join.option
              << ", m_bScreenShareExOption:" << isScreenShareExtended
              << ", limitThreadSwitch:" << join.limitThreadSwitch;
    LOG(Info) << "The param from yel set to dataconf , display_anno_name:" << conf.boolShowAnnotatorName
              << ", anno_dynamic_bg: " << conf.boolAnnotatorDynamicBackground
              << ", m_mediaTransMode: " << conf.mediaTransMode
              << ", custom_thread_type: " << conf.customThreadType << ", limit_thread_num: " << conf.threadNum
              << ", disable_D3D9_render: " << conf.disable_D3D9_render
              << ", disable_increase_share_frame_rate: " << conf.disable_increase_share_frame_rate
              << ", domain: " << conf.sbcdomian;
    LOG(Info) << "DataConfLog and RegComponentCallback: dwOption: " << option
              << ", localip: " << LogStream::FilterWord(localIp);
    oko_conf_set_local_ip(localIp.c_str());

    uint32_t confHandle = 0;
    const int result = oko_conf_new(callback, conf, option, &confHandle);
    m_conf.handle = confHandle;
    m_conf.selfUserId = m_conf.askedUserId = conf.userId;
    // Runs before the result is checked, so the follower also gets the value of a failed attempt,
    // which may be 0.
    ShareFollower::Get().SetDataConfParam(confHandle);
    if (confHandle == 0 || result != 0) {
        LOG(Error) << "DataConfLog: oko_conf_new fail ret:" << result;
        // The library may report success and still give no handle. SDKERR_FAILED then stands in as
        // the reason, so that the event does not look like a success.
        UtEventNotify::AddUtEventJoinDataConf({.confId = join.confId,
                                               .reason = result != 0 ? result : SDKERR_FAILED,
                                               .reasonDesc = "oko_conf_new",
                                               .isSupportSpecialDeviceConfig = device.isKnown,
                                               .cpuLevel = static_cast<int32_t>(device.level)});
        return false;
    }
    // Has its counterpart in Leave, which calls ReleaseHandle after leaving the conference.
    DataConfSdkWrapper::Hold(confHandle);
    DataConfSdkWrapper::RegComponentCallback(confHandle, callback);
    LOG_VALUES(Info, confHandle, result);
    return true;
}

/// Servers on some ports support only the usual detection of the transport.
uint32_t DataJoinService::ConfMediaTransMode() const {
    constexpr uint32_t kFixedPorts[] = {0, 1124, 1128, 1129};
    // These are the bits that MediaTransMode in DataJoinSettings.cpp reads as detect.
    constexpr uint32_t kDetect = 0xF0;
    constexpr uint32_t kUsualDetect = 0x10;
    const std::optional<uint32_t> port = ToNumber(Info().server_udp_port);
    // A port that cannot be read is treated like a fixed one, so the cautious choice is made when
    // the port is unknown.
    const bool isSupported = port && std::ranges::find(kFixedPorts, *port) == std::end(kFixedPorts);
    const uint32_t mode = m_conf.settings.mediaTransMode;
    // Only the detection bits are replaced. With port 1124, mode 0x2034 becomes 0x2014; with port
    // 5000 it stays 0x2034.
    return isSupported ? mode : (mode & ~kDetect) | kUsualDetect;
}

/// Returns the conference's description of the user, with the number that the account is bound to.
std::string DataJoinService::getConfInfoUserInfo() const {
    constexpr std::string_view kBegin = "<UserInfo>";
    constexpr std::string_view kEnd = "</UserInfo>";
    const std::string& xml = Info().userInfoXml;
    if (Info().selfBindNumber.empty()) return xml;
    // The number is escaped because it becomes XML text. The content taken from the user's own
    // description is XML already and is copied as it is.
    std::string text = std::string(kBegin) + "<BindNum>" + EscapeXml(Info().selfBindNumber) + "</BindNum>";
    const size_t begin = xml.find(kBegin);
    const size_t end = xml.find(kEnd);
    // If either tag is missing or they are in the wrong order, the old content is left out and the
    // result holds the number alone.
    if (begin != std::string::npos && end != std::string::npos && begin < end) {
        // Copies only what is between the outer tags, so that the result has a single outer
        // element.
        text += xml.substr(begin + kBegin.size(), end - begin - kBegin.size());
    }
    return text.append(kEnd);
}

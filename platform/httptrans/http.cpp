// HTTP with libcurl. One thread carries out all transfers, and uses connections again.

#include <curl/curl.h>
#include <signal.h>

#include <atomic>
#include <cstring>
#include <unordered_map>

#include "commonlib/log.h"
#include "oko_httptrans.h"
#include "oko_os_adapter/vesk.h"
#include "sim/activity.h"
#include "sim/misuse.h"

namespace {

// Sends HTTP requests in the background through one libcurl multi handle. The caller's thread
// builds a Transfer, files it under a number and wakes the worker thread, which adds it to curl,
// drives it and calls the requester's callback. The lists of known and new transfers are shared
// under a lock, while the map of running ones belongs to the worker. Shared pointers keep a
// transfer alive until it has both finished and been released. Callbacks run on the worker thread,
// so a slow one holds up all other transfers.
constexpr int kRefused = 1;
constexpr uint32_t kPost = 0;

// Read while a request is being set up, so a change does not affect requests that were already
// sent.
std::atomic<bool> g_isProxyPasswordInClear{false};

struct FreeCurl {
    void operator()(CURL* easy) const { curl_easy_cleanup(easy); }
    void operator()(curl_slist* list) const { curl_slist_free_all(list); }
};

// Gives a view into the same memory. For "  42\r\n", the first kept position is 2 and the last is
// 3, so the length is 3 - 2 + 1 = 2. A text of blanks alone gives an empty view.
std::string_view Trim(std::string_view text) {
    const size_t begin = text.find_first_not_of(" \t\r\n");
    if (begin == text.npos) return {};
    return text.substr(begin, text.find_last_not_of(" \t\r\n") - begin + 1);
}

// One request with its answer. Curl holds pointers to this object and its body, so it must not
// move while it runs.
class Transfer {
public:
    // The address and body are copied, because the request goes on after the caller's parameters
    // may be gone.
    Transfer(const OkoHttpSendParam& param, uint32_t handle)
        : m_handle(handle),
          m_callback(param.callback),
          m_url(param.url),
          m_body(param.body),
          m_longestAnswer(param.longestAnswer) {
        char id[sizeof m_requestId];
        VESK_Gen_Sequence(id, sizeof id);
        std::memcpy(m_requestId, id, sizeof id);
        SetUp(param);
    }

    CURL* Easy() const { return m_easy.get(); }
    uint32_t Handle() const { return m_handle; }

    /// Calls the requester's callback. Called once for each transfer.
    void Finish(CURLcode result) {
        OkoHttpRsp answer;
        long status = 0;
        // Stays 0 if no answer arrived.
        curl_easy_getinfo(m_easy.get(), CURLINFO_RESPONSE_CODE, &status);
        answer.statusCode = static_cast<uint32_t>(status);
        answer.headers = std::move(m_answerHeaders);
        answer.body = std::move(m_answerBody);
        const int32_t httpRet = ToResult(result);
        if (httpRet)
            PLATFORM_LOG(Warn) << "request " << m_requestId << " failed: " << curl_easy_strerror(result);
        // An HTTP error is still an answer: a 404 arrives with result 0 and statusCode 404. After
        // a failed transfer the callback gets null, even if part of the body came. The answer is
        // valid only during the callback.
        m_callback(m_handle, httpRet, httpRet ? nullptr : &answer);
        // Reset here and not left to the destructor, because an unreleased transfer may live on
        // long after its callback.
        m_activity.reset();
    }

    /// Whether the host's name ends with ".example", as the names of the simulated servers do. Such hosts do
    /// not exist, but a name server may take a long time to say so.
    bool IsHostReserved() const {
        const std::unique_ptr<CURLU, decltype(&curl_url_cleanup)> parts(curl_url(), &curl_url_cleanup);
        char* host = nullptr;
        if (m_hasProxy || curl_url_set(parts.get(), CURLUPART_URL, m_url.c_str(), CURLU_GUESS_SCHEME) ||
            curl_url_get(parts.get(), CURLUPART_HOST, &host, 0)) {
            return false;
        }
        const bool isReserved = std::string_view(host).ends_with(".example");
        // curl_url_get allocates the host's name, and curl_free has to release it.
        curl_free(host);
        return isReserved;
    }

    // The trace must be zeroed beforehand, because no closing zero is written after the address.
    // An address that does not fit is left out.
    void FillTrace(OkoHttpTraceInfo& trace) const {
        std::memcpy(trace.requestId, m_requestId, sizeof trace.requestId);
        if (m_url.size() < sizeof trace.url) m_url.copy(trace.url, m_url.size());
    }

private:
    void SetUp(const OkoHttpSendParam& param) {
        CURL* easy = m_easy.get();
        // Keeps curl from using signals for timeouts, which does not work reliably with several
        // threads.
        curl_easy_setopt(easy, CURLOPT_NOSIGNAL, 1L);
        curl_easy_setopt(easy, CURLOPT_PROTOCOLS_STR, "http,https");
        curl_easy_setopt(easy, CURLOPT_URL, m_url.c_str());
        // With an explicit size, the body may contain zero bytes.
        curl_easy_setopt(easy, CURLOPT_POSTFIELDSIZE_LARGE, static_cast<curl_off_t>(m_body.size()));
        // This option also makes the request a POST. Curl does not copy the body, but reads it
        // from m_body while sending.
        curl_easy_setopt(easy, CURLOPT_POSTFIELDS, m_body.data());
        curl_easy_setopt(easy, CURLOPT_CONNECTTIMEOUT, static_cast<long>(param.tcpTimeout));
        // In seconds, and for the whole transfer, including the time to connect.
        curl_easy_setopt(easy, CURLOPT_TIMEOUT, static_cast<long>(param.requestTimeout));
        curl_easy_setopt(easy, CURLOPT_WRITEFUNCTION, &Transfer::OnBody);
        curl_easy_setopt(easy, CURLOPT_WRITEDATA, this);
        curl_easy_setopt(easy, CURLOPT_HEADERFUNCTION, &Transfer::OnHeader);
        curl_easy_setopt(easy, CURLOPT_HEADERDATA, this);

        // A name with a colon and no value makes curl leave out the header that it would add by
        // itself.
        Append("Expect:");  // large bodies are sent at once
        for (const OkoHttpHeader& header : param.headers) {
            // A line break would begin another header in the request, so such a header is skipped
            // and the others are still sent.
            if ((header.name + header.value).find_first_of("\r\n") != std::string::npos) continue;
            // Curl sends a header without a value only if it is written with a semicolon: "X-A;"
            // is sent as "X-A:", while "X-A:" would remove it.
            Append(header.value.empty() ? header.name + ";" : header.name + ": " + header.value);
        }
        // Curl keeps the pointer and does not copy the list, so m_headers has to last as long as
        // the transfer.
        curl_easy_setopt(easy, CURLOPT_HTTPHEADER, m_headers.get());

        curl_easy_setopt(easy, CURLOPT_SSL_VERIFYPEER, 1L);
        // The value 2 demands that the certificate matches the host's name.
        curl_easy_setopt(easy, CURLOPT_SSL_VERIFYHOST, 2L);
        if (!param.tlsCa.empty()) {
            // Curl makes its own copy, since param may be gone when the connection is made. The
            // same certificates serve for an HTTPS proxy.
            curl_blob ca{const_cast<char*>(param.tlsCa.data()), param.tlsCa.size(), CURL_BLOB_COPY};
            curl_easy_setopt(easy, CURLOPT_CAINFO_BLOB, &ca);
            curl_easy_setopt(easy, CURLOPT_PROXY_CAINFO_BLOB, &ca);
        }
        // The empty text is needed: without it, curl would take a proxy from environment
        // variables.
        curl_easy_setopt(easy, CURLOPT_PROXY, param.proxyParam ? param.proxyParam->uri : "");
        m_hasProxy = param.proxyParam != nullptr;
        if (m_hasProxy) {
            curl_easy_setopt(easy, CURLOPT_PROXYPORT, static_cast<long>(param.proxyParam->port));
            curl_easy_setopt(easy, CURLOPT_PROXYAUTH, AllowedAuthentication(*param.proxyParam));
            // SOCKS has no other way to send a password than in clear.
            const unsigned long inClear = g_isProxyPasswordInClear ? CURLAUTH_BASIC : CURLAUTH_NONE;
            curl_easy_setopt(easy, CURLOPT_SOCKS5_AUTH, CURLAUTH_GSSAPI | inClear);
            if (*param.proxyParam->userName) {
                curl_easy_setopt(easy, CURLOPT_PROXYUSERNAME, param.proxyParam->userName);
                curl_easy_setopt(easy, CURLOPT_PROXYPASSWORD, param.proxyParam->password);
            }
        }
    }

    /// With the method "Basic", the password is sent in clear. Another computer in the network may pretend to
    /// be the proxy, and ask for this method. So it is allowed only over TLS, or if the caller accepts it.
    static unsigned long AllowedAuthentication(const OkoHttpProxyParam& proxy) {
        constexpr std::string_view kScheme = "https://";
        const bool isEncrypted = strncasecmp(proxy.uri, kScheme.data(), kScheme.size()) == 0;
        return isEncrypted || g_isProxyPasswordInClear ? CURLAUTH_ANY : CURLAUTH_ANYSAFE;
    }

    void Append(const std::string& header) {
        // Returns the head of the whole list, or null while the old list stays intact. The old
        // pointer is released before the reset, because the extended list contains it and it must
        // not be freed.
        curl_slist* extended = curl_slist_append(m_headers.get(), header.c_str());
        if (!extended) throw std::bad_alloc();
        m_headers.release();
        m_headers.reset(extended);
    }

    static size_t OnBody(const char* data, size_t, size_t size, void* transfer) {
        auto& self = *static_cast<Transfer*>(transfer);
        std::string& body = self.m_answerBody;
        // Returning less than size makes curl end the transfer with an error. With a limit of 100
        // and 90 bytes held, 10 more are accepted, but 20 more end it.
        if (body.size() + size > self.m_longestAnswer) return 0;
        body.append(data, size);
        return size;
    }

    static size_t OnHeader(const char* data, size_t, size_t size, void* transfer) {
        auto& headers = static_cast<Transfer*>(transfer)->m_answerHeaders;
        const std::string_view line(data, size);
        // Curl passes one header line per call. The line is split at its first colon, so a value
        // may contain more of them. The blank line at the end has none and is skipped.
        const size_t colon = line.find(':');
        if (line.starts_with("HTTP/")) {
            headers.clear();  // headers of a proxy or of an interim answer are not the server's
        } else if (colon != line.npos) {
            headers.push_back(
                {std::string(Trim(line.substr(0, colon))), std::string(Trim(line.substr(colon + 1)))});
        }
        return size;
    }

    int32_t ToResult(CURLcode result) const {
        long proxyStatus = 0;
        curl_easy_getinfo(m_easy.get(), CURLINFO_HTTP_CONNECTCODE, &proxyStatus);
        // This is the proxy's answer to CONNECT, as used for https. For a plain http address, a
        // 407 arrives as an ordinary answer with its status code.
        if (result != CURLE_OK && proxyStatus == 407) return OKO_HTTP_PROXY_REFUSED;
        switch (result) {
            case CURLE_OK:
                return 0;
            case CURLE_COULDNT_RESOLVE_HOST:
            case CURLE_COULDNT_RESOLVE_PROXY:
            case CURLE_URL_MALFORMAT:
                return OKO_HTTP_NO_SUCH_HOST;
            case CURLE_COULDNT_CONNECT:
                return OKO_HTTP_NOT_CONNECTED;
            case CURLE_OPERATION_TIMEDOUT: {
                curl_off_t connectTime = 0;
                curl_easy_getinfo(m_easy.get(), CURLINFO_CONNECT_TIME_T, &connectTime);
                // Curl has one code for both timeouts. The connect time stays 0 until a connection
                // exists, which tells them apart.
                return connectTime > 0 ? OKO_HTTP_REQUEST_TIMEOUT : OKO_HTTP_CONNECT_TIMEOUT;
            }
            case CURLE_GOT_NOTHING:
            case CURLE_PARTIAL_FILE:
            case CURLE_SEND_ERROR:
            case CURLE_RECV_ERROR:
                return OKO_HTTP_CONNECTION_LOST;
            case CURLE_PEER_FAILED_VERIFICATION:
                return OKO_HTTP_CERTIFICATE_REFUSED;
            case CURLE_SSL_CONNECT_ERROR:
                return OKO_HTTP_TLS_FAILED;
            default:
                // An answer that is longer than allowed ends here as well.
                return OKO_HTTP_FAILED;
        }
    }

    uint32_t m_handle;
    OkoHttpCallback m_callback;
    std::string m_url;
    std::string m_body;
    size_t m_longestAnswer;
    bool m_hasProxy = false;  // the proxy then looks up the host
    char m_requestId[sizeof OkoHttpTraceInfo::requestId];
    std::unique_ptr<CURL, FreeCurl> m_easy{curl_easy_init()};
    std::unique_ptr<curl_slist, FreeCurl> m_headers;
    std::vector<OkoHttpHeader> m_answerHeaders;
    std::string m_answerBody;
    std::unique_ptr<sim::Activity> m_activity = std::make_unique<sim::Activity>();
};

class Http {
public:
    static Http& Get() {
        // Never destroyed, because the detached thread uses it until the process ends.
        static Http& http = *new Http;
        return http;
    }

    uint32_t Send(const OkoHttpSendParam& param) {
        const std::lock_guard guard(m_lock);
        // Takes the lowest free number from 1 on: if 1, 2 and 3 are in use and 2 is released, the
        // next is 2. So 0 is never a handle, and a number can return while its former transfer
        // still runs.
        uint32_t handle = 1;
        while (m_transfers.contains(handle)) ++handle;
        const auto transfer = std::make_shared<Transfer>(param, handle);
        m_transfers.emplace(transfer->Handle(), transfer);
        m_added.push_back(transfer);
        // Ends the worker's wait in curl_multi_poll; otherwise a new request could lie there for
        // up to a minute.
        curl_multi_wakeup(m_multi);
        return transfer->Handle();
    }

    /// A transfer that is still running calls back even after its release.
    bool Release(uint32_t handle) {
        const std::lock_guard guard(m_lock);
        return m_transfers.erase(handle) == 1;
    }

    // The shared pointer keeps the transfer usable even if another thread releases the handle
    // meanwhile.
    std::shared_ptr<Transfer> Find(uint32_t handle) {
        const std::lock_guard guard(m_lock);
        const auto found = m_transfers.find(handle);
        return found != m_transfers.end() ? found->second : nullptr;
    }

private:
    Http() {
        curl_global_init(CURL_GLOBAL_DEFAULT);
        m_multi = curl_multi_init();
        // Started last, because the thread uses m_multi at once.
        std::thread(&Http::Run, this).detach();
    }

    void Run() {
        VESK_PthreadSetName("http");
        // When a server closes the connection, the signal SIGPIPE must not end the application.
        sigset_t brokenPipe;
        sigemptyset(&brokenPipe);
        sigaddset(&brokenPipe, SIGPIPE);
        // Applies to this thread alone; the application's other threads keep their own handling of
        // the signal.
        pthread_sigmask(SIG_BLOCK, &brokenPipe, nullptr);
        for (;;) {
            AddNew();
            int running = 0;
            curl_multi_perform(m_multi, &running);
            int left = 0;
            while (const CURLMsg* message = curl_multi_info_read(m_multi, &left)) {
                // The message becomes invalid when its handle is removed. Its values are therefore
                // passed as copies before Finish removes the handle.
                if (message->msg == CURLMSG_DONE) Finish(message->easy_handle, message->data.result);
            }
            // Returns early on network activity, when a timer of curl is due, or on a wakeup.
            curl_multi_poll(m_multi, nullptr, 0, 60'000, nullptr);
        }
    }

    void AddNew() {
        std::vector<std::shared_ptr<Transfer>> added;
        {
            const std::lock_guard guard(m_lock);
            // The list is taken out under the lock and handled without it. Finish may run a
            // callback that sends or releases a request, and that would block forever on a lock
            // already held here.
            added.swap(m_added);
        }
        for (const auto& transfer : added) {
            curl_multi_add_handle(m_multi, transfer->Easy());
            m_running.emplace(transfer->Easy(), transfer);
            // Comes after both additions, because Finish takes the transfer out of curl and out of
            // m_running.
            if (transfer->IsHostReserved()) Finish(transfer->Easy(), CURLE_COULDNT_RESOLVE_HOST);
        }
    }

    void Finish(CURL* easy, CURLcode result) {
        curl_multi_remove_handle(m_multi, easy);
        // This pointer keeps the transfer alive during its callback, even if the callback releases
        // the handle.
        const auto transfer = std::move(m_running.extract(easy).mapped());
        transfer->Finish(result);
    }

    // Not recursive, so it must not be held while a callback runs.
    std::mutex m_lock;
    std::unordered_map<uint32_t, std::shared_ptr<Transfer>> m_transfers;  // until they are released
    std::vector<std::shared_ptr<Transfer>> m_added;

    // Apart from curl_multi_wakeup, which may be called from any thread, it is used by the worker
    // alone once that has started.
    CURLM* m_multi;
    std::unordered_map<CURL*, std::shared_ptr<Transfer>> m_running;  // used by the thread alone
};

}  // namespace

int oko_http_asyn_send(const OkoHttpSendParam& param, uint32_t* handle) {
    // The callback can run before this function has stored the handle, so it should rely on the
    // number it is given.
    if (!param.callback || !handle || param.requestKind != kPost) return kRefused;
    *handle = Http::Get().Send(param);
    return 0;
}

int oko_http_release_handle(uint32_t handle) {
    if (Http::Get().Release(handle)) return 0;
    sim::ReportMisuse("oko_http_release_handle of a request that is gone");
    return kRefused;
}

void oko_http_allow_proxy_password_in_clear(bool isAllowed) {
    g_isProxyPasswordInClear = isAllowed;
}

int HTTPAPI_GetTraceInfo(uint32_t handle, OkoHttpTraceInfo* traceInfo) {
    // Works until the handle is released, also after the callback.
    const auto transfer = Http::Get().Find(handle);
    if (!transfer || !traceInfo) return kRefused;
    *traceInfo = {};
    transfer->FillTrace(*traceInfo);
    return 0;
}

int http_get_crl_abs_path(bool, bool, char* path, uint32_t size) {
    if (size == 0) return kRefused;
    path[0] = '\0';  // there is no such list here
    return 0;
}

int oko_http_update_config_file_path(const char* configPath, const char* logPath) {
    // The paths are checked for being present, but not stored.
    return configPath && *configPath && logPath && *logPath ? 0 : kRefused;
}

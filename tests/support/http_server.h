#pragma once

#include <atomic>
#include <functional>
#include <map>
#include <memory>
#include <mutex>
#include <string>
#include <thread>
#include <vector>

/// A web server on the loopback address, with TLS if wanted. Each connection has a thread of its own.
class HttpServer {
public:
    struct Request {
        std::string method;
        std::string path;
        std::map<std::string, std::string> headers;  ///< names in lower case
        std::string body;
    };
    struct Answer {
        int status = 200;
        std::map<std::string, std::string> headers;
        std::string body;
        bool isSilent = false;  ///< no answer is sent, and the connection stays open
        bool isBroken = false;  ///< the connection closes before the answer is complete
    };
    using Handler = std::function<Answer(const Request&)>;

    enum class Tls { No, Yes };
    explicit HttpServer(Handler handler, Tls tls = Tls::No);
    ~HttpServer();

    std::string Url(const std::string& path = "/") const;
    /// The certificate, as text, that a client has to trust.
    const std::string& Certificate() const { return m_certificate; }
    size_t ConnectionCount() const { return m_connections; }

private:
    struct TlsContext;
    void Accept();
    void Serve(int socket);

    Handler m_handler;
    std::unique_ptr<TlsContext> m_tls;
    std::string m_certificate;
    int m_listener = -1;
    int m_port = 0;
    std::atomic<size_t> m_connections{0};
    std::mutex m_lock;
    std::vector<int> m_sockets;
    std::vector<std::thread> m_threads;
    std::thread m_acceptor;
};

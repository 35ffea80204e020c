/*
 * Answers HTTP/1.1 requests on a loopback port, with or without TLS. One thread accepts
 * connections and starts a further thread for each, which reads a request, asks the handler and
 * writes its answer, over and over until the connection ends. The handler therefore runs on these
 * threads, at the same time for several connections. The lists of sockets and threads are shared
 * under m_lock. The end depends on an order: wake the threads, join them, and close the sockets
 * last.
 */
#include "support/http_server.h"

#include <arpa/inet.h>
#include <netinet/in.h>
#include <openssl/pem.h>
#include <openssl/ssl.h>
#include <openssl/x509v3.h>
#include <signal.h>
#include <sys/socket.h>
#include <unistd.h>

#include <algorithm>
#include <cctype>
#include <cstdlib>

struct HttpServer::TlsContext {
    SSL_CTX* context = SSL_CTX_new(TLS_server_method());
    ~TlsContext() { SSL_CTX_free(context); }
};

namespace {

/// Makes a self-signed certificate for "localhost" and returns it as text.
std::string UseNewCertificate(SSL_CTX* context) {
    EVP_PKEY* key = EVP_EC_gen("P-256");
    X509* certificate = X509_new();
    X509_set_version(certificate, X509_VERSION_3);
    ASN1_INTEGER_set(X509_get_serialNumber(certificate), 1);
    X509_gmtime_adj(X509_getm_notBefore(certificate), -3600);
    X509_gmtime_adj(X509_getm_notAfter(certificate), 3600);
    X509_set_pubkey(certificate, key);
    X509_NAME* name = X509_get_subject_name(certificate);
    X509_NAME_add_entry_by_txt(name, "CN", MBSTRING_ASC, reinterpret_cast<const unsigned char*>("localhost"),
                               -1, -1, 0);
    X509_set_issuer_name(certificate, name);
    X509_EXTENSION* names = X509V3_EXT_conf_nid(nullptr, nullptr, NID_subject_alt_name, "DNS:localhost");
    X509_add_ext(certificate, names, -1);
    X509_EXTENSION_free(names);
    X509_sign(certificate, key, EVP_sha256());
    // The context takes its own references to the certificate and the key, so both can be freed
    // below.
    SSL_CTX_use_certificate(context, certificate);
    SSL_CTX_use_PrivateKey(context, key);

    BIO* text = BIO_new(BIO_s_mem());
    PEM_write_bio_X509(text, certificate);
    char* data = nullptr;
    const long size = BIO_get_mem_data(text, &data);
    std::string pem(data, static_cast<size_t>(size));
    BIO_free(text);
    X509_free(certificate);
    EVP_PKEY_free(key);
    return pem;
}

/// A connection with or without TLS.
class Stream {
public:
    Stream(int socket, SSL_CTX* context) : m_socket(socket), m_ssl(context ? SSL_new(context) : nullptr) {
        // This does not hand over the socket: SSL_free leaves it open, and the server closes it in
        // its destructor.
        if (m_ssl) SSL_set_fd(m_ssl, socket);
    }
    ~Stream() { SSL_free(m_ssl); }

    bool Open() { return !m_ssl || SSL_accept(m_ssl) == 1; }
    bool ReadMore(std::string& text) {
        char buffer[16384];
        const ssize_t size =
            m_ssl ? SSL_read(m_ssl, buffer, sizeof buffer) : recv(m_socket, buffer, sizeof buffer, 0);
        if (size > 0) text.append(buffer, static_cast<size_t>(size));
        return size > 0;
    }
    bool Write(std::string_view text) {
        while (!text.empty()) {
            const ssize_t size = m_ssl ? SSL_write(m_ssl, text.data(), static_cast<int>(text.size()))
                                       : send(m_socket, text.data(), text.size(), MSG_NOSIGNAL);
            if (size <= 0) return false;
            text.remove_prefix(static_cast<size_t>(size));
        }
        return true;
    }

private:
    int m_socket;
    SSL* m_ssl;
};

/// Reads one request. What follows it stays in `text`.
bool ReadRequest(Stream& stream, std::string& text, HttpServer::Request& request) {
    size_t end = 0;
    while ((end = text.find("\r\n\r\n")) == std::string::npos) {
        if (!stream.ReadMore(text)) return false;
    }
    const size_t firstSpace = text.find(' ');
    request.method = text.substr(0, firstSpace);
    request.path = text.substr(firstSpace + 1, text.find(' ', firstSpace + 1) - firstSpace - 1);
    // The bound skips the blank line. In "GET / HTTP/1.1", "A: b" and a blank line, the header
    // starts at 16 and `end` is 20. The next start would be 22, which is end + 2, so the loop
    // stops.
    for (size_t line = text.find("\r\n") + 2; line < end + 2; line = text.find("\r\n", line) + 2) {
        const size_t colon = text.find(':', line);
        std::string name = text.substr(line, colon - line);
        std::ranges::transform(name, name.begin(), [](unsigned char c) { return std::tolower(c); });
        const size_t value = text.find_first_not_of(' ', colon + 1);
        request.headers[name] = text.substr(value, text.find("\r\n", line) - value);
    }
    // Without this header the lookup yields an empty text, which counts as 0, so the body is
    // empty.
    const size_t length = std::strtoull(request.headers["content-length"].c_str(), nullptr, 10);
    while (text.size() < end + 4 + length) {
        if (!stream.ReadMore(text)) return false;
    }
    request.body = text.substr(end + 4, length);
    text.erase(0, end + 4 + length);
    return true;
}

}  // namespace

HttpServer::HttpServer(Handler handler, Tls tls) : m_handler(std::move(handler)) {
    if (tls == Tls::Yes) {
        m_tls = std::make_unique<TlsContext>();
        m_certificate = UseNewCertificate(m_tls->context);
    }
    m_listener = socket(AF_INET, SOCK_STREAM | SOCK_CLOEXEC, 0);
    sockaddr_in address{};
    address.sin_family = AF_INET;
    address.sin_addr.s_addr = htonl(INADDR_LOOPBACK);
    socklen_t size = sizeof address;
    // The port in `address` is still 0, which lets the system choose a free one. getsockname then
    // writes the chosen port back.
    if (bind(m_listener, reinterpret_cast<sockaddr*>(&address), size) != 0 || listen(m_listener, 64) != 0 ||
        getsockname(m_listener, reinterpret_cast<sockaddr*>(&address), &size) != 0) {
        std::abort();
    }
    m_port = ntohs(address.sin_port);
    m_acceptor = std::thread(&HttpServer::Accept, this);
}

HttpServer::~HttpServer() {
    // This makes the blocked accept4 fail, which ends the loop in Accept. Once that thread is
    // joined, no socket or thread can be added.
    shutdown(m_listener, SHUT_RDWR);
    m_acceptor.join();
    {
        const std::lock_guard guard(m_lock);
        for (const int socket : m_sockets) shutdown(socket, SHUT_RDWR);
    }
    for (std::thread& thread : m_threads) thread.join();
    // Closing waits until the threads have ended. Otherwise the system could give the same number
    // to a new socket while Serve still uses it.
    for (const int socket : m_sockets) close(socket);
    close(m_listener);
}

std::string HttpServer::Url(const std::string& path) const {
    return (m_tls ? "https://localhost:" : "http://localhost:") + std::to_string(m_port) + path;
}

void HttpServer::Accept() {
    for (int socket = 0; (socket = accept4(m_listener, nullptr, nullptr, SOCK_CLOEXEC)) >= 0;) {
        ++m_connections;
        const std::lock_guard guard(m_lock);
        m_sockets.push_back(socket);
        m_threads.emplace_back(&HttpServer::Serve, this, socket);
    }
}

void HttpServer::Serve(int socket) {
    // SSL_write cannot be given MSG_NOSIGNAL as send is, so a client that has gone away would end
    // the process with this signal.
    sigset_t brokenPipe;
    sigemptyset(&brokenPipe);
    sigaddset(&brokenPipe, SIGPIPE);
    pthread_sigmask(SIG_BLOCK, &brokenPipe, nullptr);
    Stream stream(socket, m_tls ? m_tls->context : nullptr);
    std::string text;
    Request request;
    if (!stream.Open()) return;
    while (ReadRequest(stream, text, request)) {
        const Answer answer = m_handler(request);
        // ReadRequest adds to the headers that are there, so those of the last request would show
        // up in the next.
        request = {};
        if (answer.isSilent) continue;
        std::string head = "HTTP/1.1 " + std::to_string(answer.status) + " X\r\n";
        for (const auto& [name, value] : answer.headers) head += name + ": " + value + "\r\n";
        // A broken answer promises one byte too many, such as 6 for a body of 5. The connection
        // then ends, and the client is left with an incomplete body.
        head += "Content-Length: " + std::to_string(answer.body.size() + answer.isBroken) + "\r\n\r\n";
        if (!stream.Write(head + answer.body) || answer.isBroken) break;
    }
    shutdown(socket, SHUT_RDWR);
}

/*
 * Checks whom a web socket believes, by running TLS servers on the loopback address inside the
 * test itself. The constructor of SecureServer makes a self-signed certificate and a listening
 * socket, then starts a thread that serves one connection after another; Publish writes the
 * certificate out, and FirstWordFrom plays the client. Whether a server is believed depends on the
 * file that SSL_CERT_FILE points to, so that file is written and the variable set before the first
 * client connects.
 */
#include "engine/net/web_socket/WebSocket.h"
#include "tests/Ground.h"

#include <arpa/inet.h>
#include <openssl/pem.h>
#include <openssl/ssl.h>
#include <openssl/x509v3.h>
#include <sys/socket.h>
#include <unistd.h>

using Engine::WebSocket;

namespace
{

/// Says "hello" over a web socket to whoever believes its certificate, which it has signed itself.
class SecureServer
{
public:
    explicit SecureServer(const std::string& name)
    {
        MakeCertificate(name);
        // sin_port stays zero, which lets the kernel choose a free port, so several servers can
        // run side by side. getsockname below tells which it was, in network byte order.
        sockaddr_in address{.sin_family = AF_INET, .sin_addr = {.s_addr = htonl(INADDR_LOOPBACK)}};
        socklen_t length = sizeof address;
        if (bind(listener, reinterpret_cast<sockaddr*>(&address), length) != 0 || listen(listener, 4) != 0)
            throw std::runtime_error("no loopback server");
        getsockname(listener, reinterpret_cast<sockaddr*>(&address), &length);
        port = ntohs(address.sin_port);
        thread = std::thread([this]
        {
            for (int connection; (connection = accept(listener, nullptr, nullptr)) >= 0; close(connection)) Serve(connection);
        });
    }
    ~SecureServer()
    {
        // Shutting the listener down makes the waiting accept fail, which ends the thread's loop;
        // without it the join could wait for ever. The context may only be freed once Serve no
        // longer uses it.
        shutdown(listener, SHUT_RDWR);
        thread.join();
        close(listener);
        SSL_CTX_free(context);
    }

    std::string Url(std::string_view host) const { return fmt::format("https://{}:{}/chat", host, port); }

    void Publish(const std::filesystem::path& file) const
    {
        const std::unique_ptr<BIO, decltype(&BIO_free)> out(BIO_new_file(file.c_str(), "w"), BIO_free);
        PEM_write_bio_X509(out.get(), SSL_CTX_get0_certificate(context));
    }

private:
    void MakeCertificate(const std::string& name)
    {
        EVP_PKEY* const key = EVP_EC_gen("P-256");
        X509* const certificate = X509_new();
        X509_set_version(certificate, X509_VERSION_3);
        X509_gmtime_adj(X509_getm_notBefore(certificate), -86400);
        X509_gmtime_adj(X509_getm_notAfter(certificate), 86400);
        X509_set_pubkey(certificate, key);
        X509_NAME* const subject = X509_get_subject_name(certificate);
        X509_NAME_add_entry_by_txt(subject, "CN", MBSTRING_ASC, reinterpret_cast<const uint8_t*>(name.c_str()), -1, -1, 0);
        X509_set_issuer_name(certificate, subject);
        X509_EXTENSION* const names = X509V3_EXT_conf_nid(nullptr, nullptr, NID_subject_alt_name, ("DNS:" + name).c_str());
        X509_add_ext(certificate, names, -1);
        X509_sign(certificate, key, EVP_sha256());
        SSL_CTX_use_certificate(context, certificate);
        SSL_CTX_use_PrivateKey(context, key);
        X509_EXTENSION_free(names);
        X509_free(certificate);
        EVP_PKEY_free(key);
    }

    void Serve(int connection) const
    {
        const std::unique_ptr<SSL, decltype(&SSL_free)> line(SSL_new(context), SSL_free);
        SSL_set_fd(line.get(), connection);
        // A client that refuses the certificate breaks off the handshake, so a failure here is
        // expected and simply ends the connection.
        if (SSL_accept(line.get()) != 1) return;
        std::string request(4096, ' ');
        request.resize(size_t(std::max(0, SSL_read(line.get(), request.data(), int(request.size())))));
        constexpr std::string_view keyName = "Sec-WebSocket-Key: ";
        const size_t start = request.find(keyName) + keyName.size();
        const std::string key = request.substr(start, request.find("\r\n", start) - start) + "258EAFA5-E914-47DA-95CA-C5AB0DC85B11";
        uint8_t hash[20], text[32];
        EVP_Digest(key.data(), key.size(), hash, nullptr, EVP_sha1(), nullptr);
        EVP_EncodeBlock(text, hash, sizeof hash);
        // The first frame follows the headers in the same write: 0x81 is a final text frame and
        // 0x05 its length, with no mask since it comes from the server. A word that starts with a
        // hex digit, such as "echo", would be swallowed by the escape before it.
        const std::string answer = fmt::format("HTTP/1.1 101 Switching Protocols\r\nUpgrade: websocket\r\nConnection: Upgrade\r\n"
                                               "Sec-WebSocket-Accept: {}\r\n\r\n\x81\x05hello",
                                               reinterpret_cast<const char*>(text));
        SSL_write(line.get(), answer.data(), int(answer.size()));
        SSL_read(line.get(), request.data(), int(request.size())); // until the client hangs up
    }

    SSL_CTX* context = SSL_CTX_new(TLS_server_method());
    int listener = socket(AF_INET, SOCK_STREAM, 0), port = 0;
    std::thread thread;
};

/// The first message, or why none came.
std::string FirstWordFrom(const std::string& url)
{
    WebSocket socket(url);
    for (;;)
    {
        if (const std::optional<std::string> message = socket.Receive()) return *message;
        if (!socket.WaitForServer()) return socket.HasEnded() ? socket.Failure() : "silence";
    }
}

TEST(WebSocketTest, BelievesOnlyServersThatProveTheirName)
{
    const SecureServer known("localhost"), stranger("localhost");
    const std::filesystem::path issuers = Ground::Folder() / "issuers.pem";
    known.Publish(issuers);
    setenv("SSL_CERT_FILE", issuers.c_str(), 1);
    EXPECT_EQ(FirstWordFrom(known.Url("localhost")), "hello");
    EXPECT_THAT(FirstWordFrom(known.Url("127.0.0.1")), testing::HasSubstr("certificate verify failed"));
    EXPECT_THAT(FirstWordFrom(stranger.Url("localhost")), testing::HasSubstr("certificate verify failed"));
}

}

/*
 * Sends single IPv4 datagrams with blocking socket calls, which run under Threads::Run so that the
 * awaiting code goes on with its frames. Exchange and Ping share one send-and-receive routine over
 * different protocols: the first lets its exception out, the second turns it into an empty result.
 * The work holds copies of its arguments, because it runs after the call has returned its task.
 */
#include "engine/net/Datagrams.h"

#include "engine/core/Calendar.h"
#include "engine/core/Threads.h"

#include <arpa/inet.h>
#include <netdb.h>
#include <poll.h>
#include <sys/socket.h>
#include <unistd.h>

namespace Engine
{

namespace
{

std::string SendAndReceive(int protocol, const std::string& address, int port, const std::string& bytes, double timeout)
{
    const auto check = [&](bool holds, int error = 0)
    {
        if (!holds) throw std::system_error(error != 0 ? error : errno, std::generic_category(), address);
    };
    sockaddr_in to{.sin_family = AF_INET, .sin_port = htons(uint16_t(port))};
    // Only numbers with dots pass, so a host name has to go through LookUp first. The code is
    // given here because inet_pton leaves errno alone for a malformed text.
    check(inet_pton(AF_INET, address.c_str(), &to.sin_addr) == 1, EINVAL);

    pollfd line{.fd = socket(AF_INET, SOCK_DGRAM | SOCK_CLOEXEC, protocol), .events = POLLIN};
    check(line.fd >= 0);
    // Closes the socket on each way out, also when one of the checks below throws.
    const std::unique_ptr<pollfd, void (*)(pollfd*)> closes(&line, [](pollfd* open) { close(open->fd); });
    // This sends nothing yet. It fixes the other side, so that send needs no address and packets
    // from elsewhere are not received.
    check(connect(line.fd, reinterpret_cast<sockaddr*>(&to), sizeof to) == 0);
    check(send(line.fd, bytes.data(), bytes.size(), 0) >= 0);
    // A time-out of 1.5 waits 1500 milliseconds; a negative one counts as 0 and looks just once.
    check(poll(&line, 1, int(std::max(timeout, 0.0) * 1000)) == 1, ETIMEDOUT);

    std::string answer(2048, '\0');
    const ssize_t count = recv(line.fd, answer.data(), answer.size(), MSG_DONTWAIT);
    check(count >= 0);
    answer.resize(size_t(count));
    return answer;
}

}

Task<std::string> Datagrams::LookUp(std::string host)
{
    return Threads::Run([host]
    {
        const addrinfo wanted{.ai_family = AF_INET, .ai_socktype = SOCK_DGRAM};
        addrinfo* found = nullptr;
        const int error = host.ends_with(".invalid") ? EAI_NONAME : getaddrinfo(host.c_str(), nullptr, &wanted, &found);
        if (error != 0) throw std::runtime_error(fmt::format("{}: {}", host, gai_strerror(error)));
        char text[INET_ADDRSTRLEN] = "";
        inet_ntop(AF_INET, &reinterpret_cast<sockaddr_in*>(found->ai_addr)->sin_addr, text, sizeof text);
        freeaddrinfo(found);
        return std::string(text);
    });
}

Task<std::string> Datagrams::Exchange(std::string address, int port, std::string bytes, double timeout)
{
    return Threads::Run([=] { return SendAndReceive(IPPROTO_UDP, address, port, bytes, timeout); });
}

Task<std::optional<int>> Datagrams::Ping(std::string address, double timeout)
{
    return Threads::Run([=]() -> std::optional<int>
    {
        // The length is given because the text would otherwise end at its first zero byte.
        const std::string echoRequest("\x08\0\0\0\0\0\0\x01", 8); // the system fills in the checksum and the sender's number
        const double start = Monotonic::MachineSeconds();
        try
        {
            SendAndReceive(IPPROTO_ICMP, address, 0, echoRequest, timeout);
        }
        catch (const std::system_error&)
        {
            return std::nullopt;
        }
        return int((Monotonic::MachineSeconds() - start) * 1000);
    });
}

}

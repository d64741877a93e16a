/*
 * Opens a TCP connection to the loopback address, sends the given bytes unchanged and collects
 * what comes back. The socket is created by its member initializer, before the constructor body
 * connects it, and the destructor closes it.
 */
#pragma once

#include <arpa/inet.h>
#include <unistd.h>

#include <stdexcept>
#include <string>

#include "engine/data/log.h"

// Bytes to a server on this machine, whatever they are.
class RawConnection {
public:
    RawConnection(const std::string& address, std::string_view bytes) {
        // Just the port counts: "localhost:8080" gives 8080, and the host is ignored.
        const int port = std::stoi(address.substr(address.rfind(':') + 1));
        const sockaddr_in server{AF_INET, htons(static_cast<uint16_t>(port)), {htonl(INADDR_LOOPBACK)}};
        if (connect(m_Socket, reinterpret_cast<const sockaddr*>(&server), sizeof server)) throw std::runtime_error("no server");
        send(m_Socket, bytes.data(), bytes.size(), MSG_NOSIGNAL);
    }
    RawConnection(const RawConnection&) = delete;
    ~RawConnection() { close(m_Socket); }

    std::string Answer(bool hangsUp = true) const {
        // Closing one direction tells the server that no more is coming, while its answer can
        // still be read.
        if (hangsUp) shutdown(m_Socket, SHUT_WR);
        std::string answer;
        char bytes[4096];
        for (ssize_t count; (count = read(m_Socket, bytes, sizeof bytes)) > 0;) answer.append(bytes, count);
        return answer;
    }

    // A call as a proxy passes it on, of which less may follow than is promised.
    static std::string Post(const std::string& body, size_t promised = 0, std::string_view from = "10.0.0.1") {
        // A promise of 0 stands for the true size of the body.
        return Join("POST /call HTTP/1.1\r\nX-Forwarded-For: ", from, "\r\nContent-Length: ", promised ? promised : body.size(),
                    "\r\n\r\n", body);
    }

private:
    int m_Socket = socket(AF_INET, SOCK_STREAM | SOCK_CLOEXEC, 0);
};

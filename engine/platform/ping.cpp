// Over a plain connection, as a library for web requests would load 25 others at each start of the game.
#include "engine/platform/device.h"
#include "engine/scene/answer.h"
#include <netdb.h>
#include <poll.h>
#include <sstream>
#include <sys/socket.h>
#include <system_error>
#include <thread>
#include <unistd.h>

static bool Answers(const addrinfo& server, const std::string& request, const Answer<bool>& answer) {
    const int line = socket(server.ai_family, SOCK_STREAM | SOCK_NONBLOCK | SOCK_CLOEXEC, 0);
    connect(line, server.ai_addr, server.ai_addrlen);     // goes on while `isReady` waits
    auto isReady = [&](short event) {
        pollfd state{line, event, 0};
        while (answer.IsKept() && poll(&state, 1, 100) == 0) {}
        return state.revents != 0;
    };
    std::string head;                                     // "HTTP/1.1 2": no more is read, however much comes
    if (isReady(POLLOUT) && send(line, request.data(), request.size(), MSG_NOSIGNAL) > 0)
        for (char next; head.size() < 10 && isReady(POLLIN) && recv(line, &next, 1, 0) == 1;) head += next;
    close(line);
    return head.size() == 10 && head.starts_with("HTTP/") && head[9] < '4';
}

static bool Answers(const std::string& address, const Answer<bool>& answer) {
    std::istringstream parts(address);
    std::string server, path;
    std::getline(parts, server, '/');
    std::getline(parts, path);
    const size_t colon = server.find(':');
    const addrinfo kind{.ai_socktype = SOCK_STREAM};
    addrinfo* found;                                      // a name may have several addresses
    if (getaddrinfo(server.substr(0, colon).c_str(), colon == server.npos ? "80" : &server[colon + 1], &kind, &found) != 0) return false;
    bool answers = false;
    for (const addrinfo* at = found; at && !answers; at = at->ai_next)
        answers = Answers(*at, "HEAD /" + path + " HTTP/1.1\r\nHost: " + server + "\r\nConnection: close\r\n\r\n", answer);
    freeaddrinfo(found);
    return answers;
}

// Weak, as the page has another one, which asks the browser.
[[gnu::weak]] Answer<bool> Device::Ping(const std::string& address) {
    const Answer<bool> answer;
    try {
        std::thread([=] { answer.Give(Answers(address, answer)); }).detach();   // the game's end doesn't wait for it: looking up a name can take long
    } catch (const std::system_error&) { answer.Give(false); }                  // there are no threads, or too many
    return answer;
}

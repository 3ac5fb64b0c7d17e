// Frames over TLS: each is its length in four bytes, then so many bytes. The server proves that it holds its
// key; the client knows a server by that key's fingerprint, and by nothing else.
#pragma once

#include "database/network/socket.h"
#include "database/visitors.h"
#include "kt4/base/error.h"

#include <memory>
#include <string>
#include <vector>

struct bio_st;
struct ssl_ctx_st;
struct ssl_st;

namespace database {

struct ServerKey {
    std::shared_ptr<ssl_ctx_st> context;
    std::string fingerprint;  // eight groups of four signs, for people to compare
    OwnProof proof {};
};

Result load_server_key(const std::string& file, ServerKey& key);  // makes the file at first use

class Link {
public:
    explicit Link(Socket socket);
    ~Link();
    Link(const Link&) = delete;
    Link& operator=(const Link&) = delete;

    // One of the two comes first.
    bool begin_as_server(const ServerKey& key, Deadline deadline);
    Result begin_as_client(std::string& fingerprint, Deadline deadline);

    // Frames gather until flush() or until receive() has to wait. After a false the link is of no more use.
    void add(std::span<const std::byte> frame);
    bool flush(Deadline deadline);
    bool receive(std::vector<std::byte>& frame, std::size_t longest, Deadline deadline);

    Socket socket;

private:
    bool begin(ssl_ctx_st* context, void (*take_role)(ssl_st*), Deadline deadline);
    bool send_ciphered(Deadline deadline);
    bool feed(int result, Deadline deadline);
    bool read(std::span<std::byte> room, Deadline deadline);

    ssl_st* tls = nullptr;
    bio_st* arriving = nullptr;  // both belong to `tls`
    bio_st* leaving = nullptr;
    std::vector<std::byte> gathered;
};

}

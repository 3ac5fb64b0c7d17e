// Where the client calls of a thread go when their archive is on a server.
#pragma once

#include "database/network/walks.h"

namespace database {

class Remote {
public:
    explicit Remote(Destination destination);

    Result handle(ConstBytes request, Frame& reply);
    void will_read_cards(Code archive, std::span<const std::int32_t> numbers)
    {
        copies.will_read_cards(archive, numbers);
    }
    void expect(Ask operation, Code archive, int key, ConstBytes value, std::int32_t number);
    void will_read_record(Code archive, std::int32_t number);
    void will_walk(Code archive, int key, ConstBytes value)
    {
        copies.expect(first_block(archive, key, value));
    }
    void keep_alive();  // in idle moments: a user who only thinks keeps his locks

    ServerConnection connection;

private:
    Frame in_plain_words(ConstBytes request) const;
    bool needs_no_answer(const Header& ask) const;
    void follow(const Header& ask);
    Result learn_fate(const Header& ask, Frame& reply);

    std::int32_t warehouse = 0;
    std::multiset<std::pair<Code, std::int32_t>> locks;
    Copies copies {connection};
    Walks walks {connection, copies};
};

bool has_server();  // the next log-in goes there
Remote* remote_session();
Result open_remote_session(std::int32_t client_type);
bool close_remote_session();  // false when there was none

}

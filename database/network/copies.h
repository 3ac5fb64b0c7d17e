// Copies of what a client has read. Every reply tells which archives have changed, so a copy is as good as
// the last reply: exact under a lock or in a transaction, otherwise a moment old at most.
//
// Who has to ask, asks in the same round trip for what he is likely to need next.
#pragma once

#include "database/network/connection.h"
#include "database/network/guesses.h"

#include <list>
#include <map>
#include <unordered_map>

namespace database {

class Copies {
public:
    explicit Copies(ServerConnection& connection);

    static bool are_kept_of(const Header& ask);
    Result read(ConstBytes request, Frame& reply);
    // A commit, or a lock that was waited for: the same round trip brings what is read after it.
    Result ask(ConstBytes request, Frame& reply);
    void learn_from(const Header& ask, ConstBytes reply);  // of a request that went past the copies
    void will_read_cards(Code of, std::span<const std::int32_t> numbers) { found.take_cards(of, numbers); }
    void expect(Frame request) { expected.insert(std::move(request)); }  // with the next one
    void forget_all();
    bool are_in_use() const;  // lately

private:
    enum class Use { foreseen, used, spare };  // since it came; a spare one was read anew in vain
    struct Copy {
        Frame request;
        Frame reply;
        std::int64_t version = 0;
        Use use = Use::foreseen;
    };

    std::int64_t version_for(const Header& ask) const;
    bool is_fresh(const Copy& copy) const;
    Copy* find(ConstBytes request);
    Copy* find_fresh(ConstBytes request);
    Copy& keep(ConstBytes request, const Frame& reply);
    void note_empty_archives(ConstBytes status);
    std::vector<Frame> with_guesses(ConstBytes request);
    Result fetch(ConstBytes request, Frame& reply);

    ServerConnection& connection;
    std::list<Copy> copies;  // the last one used first
    std::unordered_map<std::string_view, std::list<Copy>::iterator> by_request;
    std::size_t bytes_kept = 0;
    Deadline last_read;
    std::map<Code, std::int64_t> empty_archives;  // at that version
    std::map<Code, int> list_keys;
    Guesses expected;
    FoundRecords found;
};

}

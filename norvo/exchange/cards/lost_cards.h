// An installation whose archive was replaced by an older copy has lost what was written there since. The
// other one still has it, under the same marks: it is asked for that, and sends it once more. What isn't
// missing is passed over.
#pragma once

#include "database/exchanged_cards.h"
#include "norvo/exchange/cards/card_marks.h"
#include "norvo/session/session.h"

#include <chrono>
#include <map>
#include <optional>
#include <string>
#include <vector>

namespace norvo {

// The request for what came after a copy, once for each company that exchanges anything. That of another one
// waits until it does, and so do all where another archive exchanges its files, but no longer than a year.
Result ask_for_lost_cards();

// The archive and the computer that exchanges its files both note when its cards last left. Somebody may have
// put a copy in its place with a file manager, opened it from a stick, or taken it to a new computer: it
// knows of an earlier moment than the computer, and what came since is asked for.
enum class TakenUp {
    again,      // the archive whose files this computer exchanges
    by_itself,  // another one: the former one is gone, or on another computer
    by_choice,  // the person has read what comes back
};
Result ask_if_copied(TakenUp taken_up = TakenUp::again);  // above 0: the person is to be told
void tell_that_it_goes_on();

// What he reads who works on in a copy: it comes once the next files have gone there and back.
std::string what_comes_back(const std::string& archive);

// The open archive goes on with the exchange in the place of another one of its origin: it gets the files
// that wait there, and those that were read there since the copy was made. The other one asks in turn, should
// it go on some day.
Result take_over_exchange(const std::string& former);

// What the other one misses: customers, articles and tables that were changed here since, and cards of the
// exchanged archives that came from there or have gone there. An interruption is made up for by asking again.
class LostCards {
public:
    explicit LostCards(std::chrono::milliseconds turn = std::chrono::milliseconds(20))
        : turn(turn)
    {
    }

    // Of the company at work. What several companies share leaves with the first of them.
    void look_for(const FieldChanges& asked);
    bool has_more() const { return !archives.empty(); }
    Result let_some_leave();  // as many as a turn has room for

private:
    bool leaves_with_another_company(Code archive);
    Result let_leave(const archinfo& archive, std::int32_t number, ConstBytes record);
    Result let_go_home(const archinfo& archive, Card& card);

    const std::chrono::milliseconds turn;
    std::uint64_t since = 0;
    std::string had;                        // the request, which goes back with each change
    std::vector<const archinfo*> archives;  // still to be looked through, the last one first
    std::string behind;                     // of that one, by its first key: the card that was looked at last
    std::map<Code, std::uint64_t> shared;   // those that have left, and since when
    std::optional<AwaitedNames> awaited;    // here, by cards that go home
};

}

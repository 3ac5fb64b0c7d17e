// A card may stand in a person's file more than once: its lines were copied, below them or above. Copies are
// told from their original once all of them are read.
#pragma once

#include "norvo/exchange/cards/card_reader.h"
#include "norvo/exchange/cards/integrations.h"

#include <deque>
#include <functional>
#include <map>
#include <optional>
#include <set>
#include <string>
#include <vector>

namespace norvo {

class CopiesInSheet {
public:
    CopiesInSheet(const archinfo& archive, const CardTextWish& wish, const CardReader& reader,
        Integrations& integrations);

    // Until the last line of its card: false where it can be taken at once.
    bool hold(ReadCard& came);
    bool tell_others_apart();         // behind the last line; false when none are held any more
    std::deque<ReadCard> told_apart;  // originals and copies, to be taken
    // Whether the card here has taken these lines before, as they are: the copies of them came later.
    std::function<bool(ReadCard came, Card& own)> was_taken;
    int known = 0;  // copies that say the same as their original

    // Of lines that tell neither number nor mark: the card here that their rows left with, or else that whose
    // head in this file says most of the same.
    Result original_in_file(ReadCard& came);
    // New lines in a person's file have none, or that of the card which they were copied from. They are known
    // by what they say, when the file comes again; the same lines twice are two cards.
    const std::string& mark_of_typed(ReadCard& came);
    // Still, or again. A log has only what was refused, and there nobody can tell.
    bool has_all(const std::vector<LineCells>& lines);
    bool has_lines_of(const std::string& mark) const { return heads && heads->contains(mark); }

private:
    using TakeHead = std::function<void(
        RecordText& line, std::int32_t variant, const HeadMark& mark, const IEMType* type)>;
    void each_head(const TakeHead& take) const;
    std::int32_t number_in(RecordText& line, std::int32_t variant, const IEMType* type) const;
    bool read_head(RecordText& line, std::int32_t variant, const IEMType& type, Card& into) const;
    void note_integration(
        RecordText& line, std::int32_t variant, const IEMType& type, const std::string& mark);
    void read_known_heads();
    void count_heads();
    std::string whose(std::int32_t number, const std::string& mark) const;

    void tell_apart(const std::string& card);
    Result stored_card(const ReadCard& came) const;
    bool is_stored(const ReadCard& came) const;
    ReadCard* original_among(std::vector<ReadCard*> lines) const;
    bool is_known_copy(ReadCard& came);
    std::string lines_and_column(const std::vector<ReadCard*>& lines) const;
    std::string new_mark_of_typed(ReadCard& came);

    const archinfo& archive;
    const CardTextWish& wish;
    const CardReader& reader;
    Integrations& integrations;
    std::optional<std::map<std::string, int>> heads;  // how many lines of each card are still to come
    std::map<std::int32_t, std::string> marks;        // of the cards with these numbers there
    struct KnownHead {
        std::int32_t number;
        std::string mark;
        std::vector<std::byte> record;
    };
    std::optional<std::vector<KnownHead>> known_heads;
    std::map<std::string, std::vector<ReadCard>> held;  // until the last line of their card
    std::optional<std::set<LineCells>> lines;
    bool is_log = false;
    std::map<std::size_t, int> texts;  // how often each has come
};

}

#include "norvo/exchange/cards/sheet_memory.h"

#include "database/exchanged_cards.h"

namespace norvo {

// It stands where a card would have its mark.
Result remember(Code archive, const MarkSum& of, std::string_view text)
{
    const std::string mark = mark_of_sum(of, Kept::nowhere);
    return note_marked_card(archive, number_of_mark(mark), mark + std::string(text));
}

std::string remembered(Code archive, const MarkSum& of)
{
    const std::string mark = mark_of_sum(of, Kept::nowhere);
    std::string text;
    const Result found = mark_of_card(archive, number_of_mark(mark), &text);
    return found > 0 && text.starts_with(mark) ? text.substr(mark.size()) : std::string();
}

}

/*
 * Finds the card that a line of a returned list means when a spreadsheet may have changed its
 * code. learn() first files each code under the texts it can turn into, then reads the whole list
 * to note which codes stand unchanged and which are taken by an unaltered line. find() uses these
 * notes for one line at a time, so learn() has to run before it; without it `alike` is empty and
 * no card is found.
 */
#include "norvo/upkeep/alike_codes.h"
#include "norvo/exchange/plain_text.h"

#include "kt4/base/text.h"
#include "norvo/cards/card_import.h"
#include "norvo/cards/rewritten_cells.h"
#include "records/DBLP.h"

#include <algorithm>
#include <set>

namespace norvo {

// Holds references, and later views into the texts of `left`, so all three have to outlive it and
// `left` must not change.
AlikeCodes::AlikeCodes(const KeptLines& kept, const KnownList& left, const ListFile& list)
    : kept(kept)
    , left(left)
    , list(list)
    , told(kept.told_by(list))
{
}

bool AlikeCodes::is_as_it_left(ConstBytes line, std::span<const Field> given, std::string_view as_kept) const
{
    const std::vector<std::byte> as_left = kept.record_of(as_kept);
    return std::ranges::all_of(given, [&](const Field& field) {
        // Only cells that the list can change are compared; one that a spreadsheet has merely
        // rewritten counts as unchanged.
        return !kept.can_change(field) || is_same(field, line, as_left) || is_rewritten(field, line, as_left);
    });
}

// Whatever it was. An English one has points where others have commas.
static bool may_be_rewritten(std::string text)
{
    const std::string written = as_rewritten(text);
    std::ranges::replace(text, '.', ',');
    return text == written;
}

void AlikeCodes::learn()
{
    if (kept.code.type != item_type::text)
        return;
    KeptLines::Line line;
    for (const auto& [key, known] : left.lines) {
        kept.read(left, key, line);
        const std::string code = stored::text(kept.code.in(ConstBytes(line.record)));
        // The set keeps a code from being filed twice under one text when both ways of writing it
        // agree.
        for (const std::string& written : std::set {as_rewritten(code), as_rewritten(as_day(code))})
            if (!written.empty())
                alike[written].push_back({code, known.text});
    }
    // A text that comes only from the code equal to it leaves no doubt and goes. If 123 comes from
    // both 0123 and 123, it stays with both.
    std::erase_if(alike, [](const auto& one) {
        return std::ranges::all_of(one.second, [&](const Coded& coded) { return coded.code == one.first; });
    });
    if (alike.empty())
        return;
    list.each_record([&](ConstBytes line) {
        const std::string text = utf8_to_capitals(stored::text(kept.code.in(line)));
        const std::vector<Coded*> codes = written_as(text);
        // A text that no spreadsheet would have written and that is a known code can only mean
        // that code, so the loop then marks no other.
        const bool stands = !may_be_rewritten(text) && std::ranges::count(codes, text, &Coded::code) > 0;
        for (Coded* const one : codes) {
            if (one->code != text && (stands || !is_rewritten(text, one->code)))
                continue;
            one->stands |= stands;
            // Keeps a changed line from claiming a card that another line already brings back as
            // it was.
            one->is_taken |= is_as_it_left(line, told, one->left);
        }
    });
}

// The codes of which a spreadsheet may have made this text, and its own.
std::vector<AlikeCodes::Coded*> AlikeCodes::written_as(const std::string& text)
{
    std::vector<Coded*> codes;
    const std::string written = as_rewritten(text);
    // The pointers lead into `alike`, which therefore must not change once learn() is through.
    for (const std::string& one : std::set {written, without_year(written)})
        if (const auto known = alike.find(one); known != alike.end())
            for (Coded& coded : known->second)
                codes.push_back(&coded);
    return codes;
}

KnownCard AlikeCodes::find(ConstBytes line, std::span<const Field> given)
{
    const std::string text = utf8_to_capitals(stored::text(kept.code.in(line)));
    const std::vector<Coded*> codes = written_as(text);
    // In a price list the article's code isn't enough: the line's price list has to match, too.
    const bool has_prices = kept.archive.code == DBLP::code;
    const auto has_its = [&](const Field& field, const Coded& one) {
        return is_same(field, line, kept.record_of(one.left));
    };
    if (std::ranges::any_of(codes, [&](const Coded* one) { return one->stands && one->code == text; }))
        return {};
    std::vector<const Coded*> as_left, may_be;
    for (const Coded* const known : codes) {
        const Coded& one = *known;
        const bool is_other = one.code != text && !is_rewritten(text, one.code);
        if (one.stands || is_other || (has_prices && !has_its(DBLP::price_list, one)))
            continue;
        if (is_as_it_left(line, given, one.left))
            as_left.push_back(&one);
        else if (!one.is_taken)
            may_be.push_back(&one);
    }
    // The last value is false only where several cards match and the list deletes cards, as the
    // wrong one could then go.
    if (!as_left.empty())  // which of them doesn't matter, unless it goes
        return {as_left.front()->code, "", as_left.size() == 1 || !list.deletes_cards()};
    // If the line's own code is the only candidate, nothing was rewritten.
    if (may_be.empty() || (may_be.size() == 1 && may_be.front()->code == text))
        return {};
    const Field* const name = has_prices ? nullptr : name_field(kept.archive);
    // Moves the cards with the line's name to the front. The last value is true only if exactly
    // one has it; with two or none, the first is still named but the value is false. Prices have
    // no name to compare, so there all candidates count.
    const auto called_so
        = std::ranges::partition(may_be, [&](const Coded* one) { return !name || has_its(*name, *one); });
    const Coded& first = *may_be.front();
    return {first.code, name ? stored::text(name->in(ConstBytes(kept.record_of(first.left)))) : "",
        called_so.begin() - may_be.begin() == 1};
}

}

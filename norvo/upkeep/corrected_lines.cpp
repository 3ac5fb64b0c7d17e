/*
 * Finds the cards that an earlier list brought by lines which now come back with one cell
 * corrected. The known lines are loaded by their text when the object is made. Then each line is
 * read, asked about and given its outcome, all through the last entry of lines, so one line must
 * be finished before the next is read. Once they all have their outcomes, replaced() pairs
 * vanished lines with new ones and forgets those it answers, and keep() writes what is left
 * together with the lines taken now.
 */
#include "norvo/upkeep/corrected_lines.h"

#include "records/DBPA.h"

#include <algorithm>
#include <set>

namespace norvo {

// Behind the marks of its file and of its card. That of a file lacks its second half: see mark_of_list.
static constexpr std::size_t digits_of_file = 8, digits_of_card = 16;

CorrectedLines::CorrectedLines(const archinfo& archive, const FileSpec& file)
    : kept(archive)
    , file(mark_of_list(file).substr(0, digits_of_file))
{
    const KnownList list = kept.of_others();
    places = list.places;
    for (const auto& [key, line] : list.lines) {
        // A kept text is 8 digits of the file, 16 of the card's sum, then the line itself from
        // position 24. The min keeps substr from throwing where a text is shorter than that.
        const std::string text(line.text.substr(std::min(line.text.size(), digits_of_file + digits_of_card)));
        known[text] = {std::string(line.text.substr(0, digits_of_file)),
            {line.card, std::string(line.text.substr(digits_of_file, digits_of_card))}};
    }
}

void CorrectedLines::read(ConstBytes line)
{
    lines.push_back({kept.text_of({.record = {line.begin(), line.end()}})});
}

bool CorrectedLines::has_its_card() const
{
    const auto line = known.find(lines.back().text);
    return line != known.end() && !sum_of_card(kept.archive.code, line->second.card.number).empty();
}

void CorrectedLines::note_taken(ImportOutcome done, std::int32_t card)
{
    lines.back().done = done;
    lines.back().card = card;
}

// Amounts are one: a list may have the same in several columns.
std::vector<std::string> CorrectedLines::with_one_cell_less(const std::string& text) const
{
    // Two lines that differ in one filled cell become equal once that cell is blanked in both, so
    // a shared text here is what makes them alike. The cell's index goes in front to keep the
    // blanking of one cell apart from that of another.
    const std::vector<std::byte> blank = kept.record_of({}), whole = kept.record_of(text);
    std::vector<std::byte> without_amounts = whole;
    std::vector<std::string> shorter;
    const auto add = [&](std::size_t cell, const std::vector<std::byte>& record) {
        shorter.push_back(std::to_string(cell) + kept.text_of({.record = record}));
    };
    for (std::size_t cell = 0; cell < kept.fields.size(); ++cell) {
        const Field& field = kept.fields[cell];
        if (field.is_same(whole, blank))
            continue;
        if (field.type == DBPA::total.type) {
            field.copy(blank, without_amounts);
            continue;
        }
        std::vector<std::byte> record = whole;
        field.copy(blank, record);
        add(cell, record);
    }
    // This one is added even where no amount is filled, so a line without an amount still meets
    // the one that now has it.
    add(kept.fields.size(), without_amounts);
    return shorter;
}

std::vector<CorrectedLines::Former> CorrectedLines::replaced()
{
    std::set<std::string> said;
    std::ptrdiff_t from_before = 0;
    for (const Line& line : lines) {
        said.insert(line.text);
        from_before += known.contains(line.text);
    }
    struct Alike {
        int gone = 0;
        int brought = 0;
        bool has_other = false;  // which may mean the card of before
    };
    std::map<std::string, Alike> alike;
    std::vector<std::pair<std::string, std::vector<std::string>>> gone;
    // A line of another list is gone only if more than half of the lines read are known: of 10
    // lines, 6 give 12 > 10, but 5 give 10 and don't suffice.
    for (const auto& [text, one] : known)
        if (!said.contains(text) && (one.file == file || 2 * from_before > std::ssize(lines))) {
            gone.emplace_back(text, with_one_cell_less(text));
            for (const std::string& shorter : gone.back().second)
                ++alike[shorter].gone;
        }
    for (const Line& line : lines)
        if (!gone.empty() && !known.contains(line.text))
            for (const std::string& shorter : with_one_cell_less(line.text))
                if (const auto found = alike.find(shorter); found != alike.end()) {
                    found->second.brought += line.done == ImportOutcome::imported;
                    found->second.has_other |= line.done != ImportOutcome::imported;
                }
    std::vector<Former> replaced;
    // With 2 gone and 1 brought under a shared text both are left alone; with 2 brought, 2 >= 2
    // holds and both are answered.
    for (const auto& [text, all] : gone) {
        const auto is = [&](const auto& what) {
            return std::ranges::any_of(all, [&](const std::string& shorter) { return what(alike[shorter]); });
        };
        // Of two that are gone, and one that has come, nobody knows which was corrected.
        if (is([](const Alike& one) { return one.has_other; })
            || !is([](const Alike& one) { return one.brought >= one.gone; }))
            continue;
        replaced.push_back({known[text].card, kept.record_of(text)});
        // Forgotten here, or keep() would write it back beside the line that came in its place.
        known.erase(text);
    }
    return replaced;
}

Result CorrectedLines::keep()
{
    std::set<std::int32_t> written;
    for (const Line& line : lines)
        if (line.is_taken())
            written.insert(line.card);
    if (written.empty())
        return 0;
    // A card written now is known by its new line alone. Card 0 is shared by the lines that have
    // none of their own, so it is no ground for dropping them.
    std::erase_if(known, [&](const auto& one) {
        const std::int32_t card = one.second.card.number;
        return card != 0 && written.contains(card);
    });
    for (const Line& line : lines) {
        if (!line.is_taken())
            continue;
        const std::string sum = sum_of_card(kept.archive.code, line.card);
        if (line.card == 0 || !sum.empty())  // else it was lost with its batch
            known[line.text] = {file, {line.card, sum}};
    }
    LeavingSheet all(kept.archive.code, kept.columns, of_other_programs);
    for (const auto& [text, one] : known) {
        MarkSum key;
        key.add(std::as_bytes(std::span(text)));
        // Filled up to 16 digits, since the constructor cuts the text by position.
        const std::string sum = one.card.sum.empty() ? std::string(digits_of_card, '0') : one.card.sum;
        all.add(one.card.number, key.digits(digits_of_card), one.file + sum + text);
    }
    return all.keep_returned(places);
}

}

/*
 * Finds out whether the lines of a list are customers' own cards, their sites or their contacts,
 * and puts sites and contacts into the fields a card has for them. ask_what_lines_are() compares
 * sample lines with known cards and asks the person if most differ. take_as() then empties the
 * columns that don't fit the answer. For each line take_as_site_or_contact() moves names and
 * places to their new fields, and complete_site_or_contact() checks the result against the
 * customer's card, which needs those moves to be done.
 */
#include "norvo/upkeep/listed_sites.h"
#include "norvo/exchange/plain_text.h"

#include "common/errors.h"
#include "common/spreadsheets.h"
#include "common/upkeep.h"
#include "database/records.h"
#include "kt4/base/text.h"
#include "norvo/exchange/cards/known_cards.h"
#include "norvo/prints/selection.h"
#include "norvo/upkeep/list_line.h"
#include "norvo/upkeep/party_text.h"
#include "records/DBCF.h"
#include "records/DBPA.h"

#include <algorithm>
#include <array>

namespace norvo {

namespace {

// A field as the list fills it, and the one on the card that takes its text.
struct Move {
    Field from, to;
};

}

// No field is both a source and a target in these tables, so the order of the moves doesn't
// matter.
static const std::array moves_of_site {Move {DBCF::CFDE, DBCF::CF1a}, Move {DBCF::CFDX, DBCF::CF1b},
    Move {DBCF::CFin, DBCF::CF1c}, Move {DBCF::CFlo, DBCF::CF1d}, Move {DBCF::CFcp, DBCF::CF1p},
    Move {DBCF::CFpr, DBCF::CF1r}};
static const std::array moves_of_contact {
    Move {DBCF::CFDE, DBCF::CFrn}, Move {DBCF::CFte, DBCF::CFrt}, Move {DBCF::CFEM, DBCF::CFrm}};

// Whatever isn't sites gets the table of contacts, so lines that are plain cards have to be sorted
// out before, as name_party() does.
static std::span<const Move> moves_of(PartyLines lines)
{
    return lines == PartyLines::sites ? std::span<const Move>(moves_of_site) : moves_of_contact;
}

// ---- What the list is

// Another program may write the same street otherwise, and call its town by another name.
static bool is_elsewhere(const ListedParty& line, RecordView<DBCF::Stored> party)
{
    // Where both have a street, it alone decides, and a town spelled otherwise doesn't count.
    // Towns are compared only if one side has no street.
    if (!trim(line.address).empty() && !party.blank(DBCF::CFin))
        return !are_alike(line.address, party.characters(DBCF::CFin));
    // A blank on either side says nothing, and the line then isn't elsewhere.
    return !trim(line.town).empty() && !party.blank(DBCF::CFlo)
        && !are_alike(line.town, party.characters(DBCF::CFlo));
}

// Another place makes a line a site, another name alone a contact, and neither leaves it the card
// itself.
static PartyLines kind_of_line(const ListedParty& line, RecordView<DBCF::Stored> party)
{
    const std::string code = party[DBCF::CFCD];
    const std::string person(trim(line.first_name + ' ' + line.surname));
    const bool has_other_name = (!trim(line.name).empty() && !is_called(code, line.name))
        || (!person.empty() && !is_called(code, person));
    const bool has_place = !trim(line.address).empty() || !trim(line.town).empty();
    // A card without street and town has nothing to compare with, so there another name together
    // with any place is enough for a site.
    if (is_elsewhere(line, party)
        || (has_other_name && has_place && party.blank(DBCF::CFin) && party.blank(DBCF::CFlo)))
        return PartyLines::sites;
    return has_other_name ? PartyLines::contacts : PartyLines::cards;
}

PartyLines ask_what_lines_are(const std::map<int, ListedParty>& lines, const TextFields& fields, char letter)
{
    const bool has_numbers = has_column(fields, DBCF::CFPI.id) || has_column(fields, DBCF::CFcf.id);
    if (letter == 0 && has_numbers)  // new suppliers, who are counted as the customers are
        return PartyLines::cards;
    // Without a letter both kinds are tried, and a line may then match a customer and a supplier.
    const std::string letters = letter ? std::string(1, letter) : "CF";  // a number may be that of both
    std::map<PartyLines, int> counted;
    std::map<PartyLines, std::string> examples;
    for (const auto& [number, line] : lines) {
        std::map<PartyLines, std::string> may_be;
        for (const char kind : letters) {
            // A fresh copy for each kind, since the lookup may rewrite the code it is given.
            std::string code = line.code;
            if (trim(code).empty() || find_named_card(DBPA::code, DBPA::party, kind, code) != 0)
                continue;
            if (const auto party = find_record(DBCF::by_code(to_capitals(code))))
                may_be.emplace(kind_of_line(line, party), party[DBCF::CFDE]);
        }
        // Lines whose code isn't known here have no say, neither in the counts nor in the
        // majority.
        if (may_be.empty())
            continue;
        // The map is sorted as PartyLines is, with cards before sites and sites before contacts. A
        // code that fits the customer's own card and a supplier's site therefore counts as a card.
        const auto& [what, name] = *may_be.begin();  // its own card, if one of them is that
        ++counted[what];
        // emplace keeps the first example of each kind, and that is the one the question shows.
        examples.emplace(what,
            name + ": "
                + to_utf8(
                    joined_words({line.name, line.first_name, line.surname, line.address, line.town}, ", ")));
    }
    const int known = counted[PartyLines::cards] + counted[PartyLines::sites] + counted[PartyLines::contacts];
    const bool has_ways_to_reach = has_column(fields, DBCF::CFte.id) || has_column(fields, DBCF::CFEM.id);
    const bool has_addresses = has_column(fields, DBCF::CFin.id);
    const PartyLines seem = 2 * counted[PartyLines::sites] > known && has_addresses ? PartyLines::sites
        : 2 * counted[PartyLines::contacts] > known && has_ways_to_reach            ? PartyLines::contacts
                                                                                    : PartyLines::cards;
    if (seem == PartyLines::cards)
        return seem;
    constexpr std::int32_t own_data = 2, not_theirs = 3;
    const bool are_sites = seem == PartyLines::sites;
    const std::int32_t answer
        = GenericAlert(MGetString(are_sites ? text_id::TXSI : text_id::TXRE, {examples[seem]}), 1,
            are_sites ? id("dest") : id("refe"));
    // Any answer but these two means that the person goes back.
    return answer == not_theirs ? seem : answer == own_data ? PartyLines::cards : PartyLines::left;
}

void take_as(PartyLines lines, TextFields& fields)
{
    static constexpr Code tell_whose[] = {DBCF::CFCD.id, DBCF::CFCA.id, DBCF::CFPI.id, DBCF::CFcf.id};
    // An unfitting column is emptied but keeps its title and its place, so the ones behind it
    // don't shift.
    for (IndexColumn& field : fields) {
        const Code id = field.item.id;
        // These two aren't in the table of moves, but take_as_site_or_contact() still needs them
        // to make up a contact's name.
        const bool is_person = lines == PartyLines::contacts && (id == DBCF::CFCM.id || id == DBCF::CFNM.id);
        if (!is_person && std::ranges::count(tell_whose, id) == 0
            && std::ranges::count(moves_of(lines), id, [](const Move& one) { return one.from.id; }) == 0)
            field = {.title = field.title};
    }
}

// ---- Their lines

void ListLine::move(const Field& from, const Field& to)
{
    if (!has(from))
        return;
    const std::string text = stored::text(from.in(ConstBytes(record)));
    if (is_too_long(from_utf8(text), to.length))
        cards.warn(warning::text_was_cut, to.id);
    stored::put_text(to.in(std::span(record)), text);
    stored::put_text(from.in(std::span(record)), "");
    // Both lists follow the text. Otherwise the line would still count as giving the customer's
    // own name or address, and not the site's.
    for (std::vector<Field>* const fields : {&given, &empty})
        for (Field& field : *fields)
            if (field.id == from.id)
                field = to;
}

// Before it is looked for whose they are: neither names nor places are his.
void ListLine::take_as_site_or_contact()
{
    RecordRef<DBCF::Stored> party {std::span(record)};
    // First name and surname become one name before the moves, because these carry on only what
    // stands in CFDE. A name already there is replaced.
    if (const std::string person(trim(party[DBCF::CFNM] + ' ' + party[DBCF::CFCM])); !person.empty()) {
        party.set(DBCF::CFDE, person).set(DBCF::CFNM, "").set(DBCF::CFCM, "");
        add(DBCF::CFDE);
    }
    leave_out(DBCF::CFNM);
    leave_out(DBCF::CFCM);
    for (const auto& [from, to] : moves_of(list.lines_are))
        move(from, to);
    // Set when the name didn't fit into CFDE. A site has a second line for the rest, while a
    // contact has a single field, so there the person is warned.
    if (long_name.empty())
        return;
    const std::int32_t answer = list.lines_are == PartyLines::sites
        ? take_long_name(record, blank, DBCF::CF1a, DBCF::CF1b, long_name)
        : std::int32_t(warning::text_was_cut);
    if (answer)
        cards.warn(answer, DBCF::CFDE.id);
    // The second line may have been filled from the long name and not by a move, and then it isn't
    // among the given fields yet.
    if (!party.blank(DBCF::CF1b))
        add(DBCF::CF1b);
}

// A card has one site. Its second address is that of bills and quotes, and no goods go there.
static bool has_another_site(RecordView<DBCF::Stored> party, RecordView<DBCF::Stored> line)
{
    // Only street and town tell sites apart, regardless of spelling that folded() evens out. The
    // same place under another name is no other site, and the line may rename it.
    return !party.blank(DBCF::CF1a)
        && (folded(party[DBCF::CF1c]) != folded(line[DBCF::CF1c])
            || folded(party[DBCF::CF1d]) != folded(line[DBCF::CF1d]));
}

// False means that the line is refused, with the reason and the field in `wrong`.
bool ListLine::complete_site_or_contact()
{
    RecordRef<DBCF::Stored> site {std::span(record)};
    const auto party = find_record(DBCF::by_code(utf8_to_capitals(site[DBCF::CFCD])));
    if (!party) {
        wrong = {refusal::nobody_called_so, DBCF::CFCD.id};
        return false;
    }
    if (list.lines_are == PartyLines::contacts)
        return true;
    // Many lists repeat the main address as a site. It is his own if street and town agree and the
    // name is blank or his.
    const bool is_his_own = folded(site[DBCF::CF1c]) == folded(party[DBCF::CFin])
        && folded(site[DBCF::CF1d]) == folded(party[DBCF::CFlo])
        && (site.blank(DBCF::CF1a) || is_called(party[DBCF::CFCD], site.characters(DBCF::CF1a)));
    if (is_his_own) {
        // Nothing of the site is stored then, but the line is no error.
        for (const Move& one : moves_of_site)
            leave_out(one.to);
        return true;
    }
    // A site needs a name, as has_another_site() takes a card with a blank CF1a for one without a
    // site.
    if (site.blank(DBCF::CF1a)) {
        site.set(DBCF::CF1a, party[DBCF::CFDE]);
        add(DBCF::CF1a);
    }
    if (has_another_site(party, site)) {
        wrong = {refusal::card_has_a_site, DBCF::CF1a.id};
        return false;
    }
    return true;
}

}

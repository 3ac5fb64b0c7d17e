/*
 * Finds the card here that a text or a line of a list means, though it may have no code, a code of
 * another program or a name spelt otherwise. find_named_card tries codes, articles, names and
 * other codes in turn and puts the found code in place of the text. find_same_party gathers
 * candidates through several indexes in PartyOfLine and weighs what each has in common with the
 * line. Where several parties fit, the first way refuses and the second calls its answer unsure.
 * `last` is the highest card number from before the file, and separates older cards from those
 * that its own lines have made.
 */
#include "norvo/exchange/cards/known_cards.h"
#include "norvo/exchange/plain_text.h"

#include "common/spreadsheets.h"
#include "common/upkeep.h"
#include "database/archive.h"
#include "database/records.h"
#include "kt4/base/text.h"
#include "kt4/files/delimited.h"
#include "norvo/cards/keys.h"
#include "norvo/prints/selection.h"
#include "norvo/session/company_records.h"
#include "norvo/trade/article_lookup.h"
#include "norvo/trade/nations.h"
#include "records/DBBA.h"
#include "records/DBLP.h"
#include "records/DBMG.h"
#include "records/DBMV.h"
#include "records/DBPA.h"
#include "records/DBRL.h"
#include "records/DBRM.h"
#include "records/TBCT.h"
#include "records/TBRG.h"
#include "rules/account_code.h"
#include "rules/article_code.h"
#include "rules/known_party.h"
#include "rules/stock.h"
#include "rules/tax_code.h"
#include "rules/vat_number.h"

#include <algorithm>
#include <array>
#include <map>
#include <set>
#include <utility>
#include <vector>

namespace norvo {

// The cards that this field may name.
static std::vector<Code> archives_of(Code archive, const Field& field)
{
    // Of a DBLP card just the article names another card, so this is settled without the list of
    // references.
    if (archive == DBLP::code)
        return field.id == DBLP::article.id ? std::vector<Code> {DBMG::code} : std::vector<Code>();
    // Lists of goods have these beside their own fields.
    const Field* const of_movement = field.id == DBMV::to_deposit.id ? &DBMV::to_deposit
        : field.id == DBMV::party.id                                 ? &DBMV::party
                                                                     : nullptr;
    const auto offset = of_movement ? of_movement->offset : field.offset;
    std::vector<Code> archives;
    // References are matched by offset, and one field may have several: the result then has all
    // the archives whose cards it can name, in the order of that list.
    for (const auto& one : database::find_archive(of_movement ? DBMV::code : archive)->references)
        if (one.offset == offset)
            archives.push_back(one.archive);
    return archives;
}

bool names_other_cards(Code archive, const Field& field)
{
    return !archives_of(archive, field).empty();
}

// Long names go on in the second line, wherever somebody has parted them; older ones were cut.
static void find_called(std::string_view name, const auto& visit)
{
    constexpr std::size_t longest = DBCF::CFDE.length;
    const auto find = [&](std::string_view first, std::string_view second, bool has_no_more) {
        for (const auto& party : scan(DBCF::by_name(to_utf8(trim_end(first)))))
            if (has_no_more || folded(party.characters(DBCF::CFDX)) == folded(second))
                visit(party);
    };
    // A name longer than the first field is looked for as cut there, with an empty second line. A
    // shorter one is looked for whole, and then the second line may say anything.
    if (name.size() > longest)
        find(name.substr(0, longest), "", false);
    else
        find(name, "", true);
    // Each blank is tried as the place of parting, as long as the first part still fits. "Rossi
    // Mario Bianchi" is looked for as "Rossi" with "Mario Bianchi" behind it, and as "Rossi Mario"
    // with "Bianchi".
    for (std::size_t at = name.find(' '); at <= longest && at < name.size(); at = name.find(' ', at + 1))
        find(name.substr(0, at), trim(name.substr(at)), false);
}

// A code of another program as lists may have it: a spreadsheet takes its zeros, and another one has them.
static std::vector<std::string> spellings_of_code(const std::string& code)
{
    std::vector<std::string> codes {utf8_to_capitals(code)};
    if (has_only_digits(code)) {
        // One digit has to be left: of "000" two zeros go and "0" remains, while "007" becomes
        // "7".
        const std::size_t zeros = std::min(code.find_first_not_of('0'), code.size() - 1);
        codes = behind_zeros(code.substr(zeros), DBCF::CFCA.length);
    }
    // The code as it was written goes to the front, and no second time further back, because
    // find_party tries the first spelling alone before it turns to the others.
    std::erase(codes, code);
    codes.insert(codes.begin(), code);
    return codes;
}

// `spellings`: the text first, then what else it may be as a code.
static std::int32_t find_party(
    std::string_view text, const std::vector<std::string>& spellings, char letter, std::string& code)
{
    // A set, so that a card reached by two spellings counts as one and isn't taken for several.
    std::set<std::string> codes;
    const auto take = [&](const auto& party) {
        const std::string own = party[DBCF::CFCD];
        if (!party[any_card::deleted] && (letter == 0 || own.starts_with(letter)))
            codes.insert(own);
    };
    const auto find_code = [&](const std::string& there) {
        for (const auto& party : scan(DBCF::by_other_code(there)))
            if (folded(party.characters(DBCF::CFCA)) == folded(from_utf8(there)))
                take(party);
    };
    // From the surest to the least sure: the code as written, its other spellings, the name. A
    // later step is tried just when the earlier ones have found nobody, so a name can't make an
    // exact code ambiguous.
    find_code(spellings[0]);
    if (codes.empty())
        std::for_each(spellings.begin() + 1, spellings.end(), find_code);
    if (codes.empty())
        find_called(text, take);
    if (codes.empty())
        return refusal::nobody_called_so;
    // With several parties `code` gets the list of all their codes along with the refusal. When
    // nobody was found it is left untouched.
    code.clear();
    for (const std::string& one : codes)
        add_to_list(code, one);
    return codes.size() == 1 ? 0 : refusal::several_called_so;
}

// Lists say "Bonifico 30 gg" where a customer's card has the code of these terms. Empty: none, or several.
static std::string code_called(Code archive, std::string_view name)
{
    const archinfo* const cards = getnamedarchinfo(archive);
    const Field* const field = cards ? name_field(*cards) : nullptr;
    const bool is_branch = archive == DBBA::code;  // which the name of its bank doesn't tell
    if (!field || is_branch || archive == DBCF::code)
        return {};
    const std::string typed = to_utf8(name.substr(0, field->length));  // a longer one was cut there
    // Two cards are enough to know that a name isn't unique, so the search needn't go further.
    const auto codes = codes_called(*cards, {.typed = typed, .search = KeySearch::exact, .most_cards = 2});
    return codes.size() == 1 ? codes.front() : "";
}

static constexpr char special = '#';

static bool is_code_in(const std::vector<Code>& archives, const std::string& typed)
{
    return std::ranges::any_of(archives, [&](Code one) {
        return has_card_with_code(one, typed) || has_card_with_code(one, to_capitals(typed));
    });
}

bool names_missing_card(Code archive, const Field& field, std::string_view text)
{
    const std::vector<Code> archives = archives_of(archive, field);
    const std::string typed(trim(text));
    // A field that refers to its own archive is never reported, since the card it names may stand
    // further down in the same file.
    const bool may_come = std::ranges::count(archives, archive) > 0;  // with a later line
    return !typed.empty() && !typed.starts_with(special) && !may_come && !is_code_in(archives, typed);
}

std::int32_t find_named_card(Code archive, const Field& field, char letter, std::string& text)
{
    const std::vector<Code> archives = archives_of(archive, field);
    const std::string typed(trim(text));
    const bool fits = typed.size() <= field.length;
    // Codes of names begin with any letter: a customer's may be that of a supplier here.
    const bool may_be_others = letter != 0 && std::ranges::count(archives, DBCF::code) != 0 && !typed.empty()
        && to_capitals(typed)[0] != letter && !rules::is_numbered_party(to_capitals(typed));
    // This has to come before the test for existing codes below, which would be content with a
    // card of the other kind. If it finds nobody or several, the text goes on through the usual
    // steps.
    if (std::string own; may_be_others && find_party(typed, {to_utf8(typed)}, letter, own) == 0) {
        text = own;
        return 0;
    }
    // 0 means that the text can stay in the field. Nothing typed and texts with the special sign
    // pass unasked; one that is too long for the field can't be a code, so it has to be found in
    // some other way.
    if (typed.empty() || typed.starts_with(special) || (fits && is_code_in(archives, typed)))
        return 0;
    const bool is_of_goods
        = field.id == DBRM::article.id || field.id == DBLP::article.id || field.id == DBRL::RLar.id;
    if (Filed<DBMG::Stored> article;  // another one may have these digits as its barcode
        is_of_goods && find_sold_article(to_utf8(to_capitals(typed)), article).ok()) {
        // Rows of DBRM keep what was typed, such as a barcode; elsewhere the article's own code
        // takes its place.
        if (archive != DBRM::code)
            text = article[DBMG::MGCD];
        return 0;
    }
    for (const Code one : archives) {
        // In each archive the code with its zeros is tried before the name, and the first archive
        // that has either one decides.
        const std::string whole = code_with_zeros(one, typed);
        if (const std::string code = whole.empty() ? code_called(one, typed) : whole; !code.empty()) {
            text = code;
            return 0;
        }
    }
    const bool is_link = archive == DBCF::code;  // perhaps to one that a later line brings
    // Without parties to search, a text that fits the field is left as it stands, though it names
    // no card yet. One that is too long would be cut, so it is refused.
    if (is_link || std::ranges::count(archives, DBCF::code) == 0)
        return fits ? 0 : refusal::named_card_missing;
    // Among accounts 10 may be another program's cash, and no customer 0010.
    const auto spellings
        = archives.size() == 1 ? spellings_of_code(to_utf8(typed)) : std::vector {to_utf8(typed)};
    const std::int32_t refused = find_party(typed, spellings, letter, text);
    // An unknown name that fits stays as text. Several parties are refused whatever its length,
    // for a choice between them would be a guess.
    return fits && refused == refusal::nobody_called_so ? 0 : refused;
}

// "S.R.L." is SRL, and "Via Roma,3" VIA ROMA 3.
static std::string words_in(std::string_view name)
{
    std::string words;
    // Signs other than letters, digits, blanks and commas vanish without leaving a gap, which is
    // what joins "S.R.L." into one word. Blanks and commas in a row make one blank, and none at
    // the beginning.
    for (const char sign : folded(name))
        if (kt2isalpha(sign) || is_digit(sign))
            words += sign;
        else if ((sign == ' ' || sign == ',') && !words.empty() && words.back() != ' ')
            words += ' ';
    return std::string(trim_end(words));
}

bool is_legal_form(std::string_view word)
{
    static constexpr std::string_view forms[]
        = {"SRL", "SRLS", "SPA", "SNC", "SAS", "SS", "SAPA", "SCRL", "SCARL", "SCPA", "COOP"};
    return std::ranges::count(forms, words_in(word)) > 0;
}

static std::string without_legal_form(std::string name)
{
    // Looks at the last word alone and expects a name that words_in has been through. ROSSI SRL
    // becomes ROSSI, while SRL by itself has no blank and stays.
    const std::size_t blank = name.rfind(' ');
    return blank != name.npos && is_legal_form(name.substr(blank + 1)) ? name.substr(0, blank) : name;
}

// Rossi and Rossi S.r.l., though not Rossi S.n.c.
static bool differ_by_legal_form(std::string_view one, std::string_view other)
{
    // True when one of them has a form and the other has none. ROSSI SRL without its form is
    // ROSSI, which isn't ROSSI SNC, so two different forms don't pass; equal words don't either.
    const std::string words = words_in(one), other_words = words_in(other);
    return words != other_words
        && (without_legal_form(words) == other_words || words == without_legal_form(other_words));
}

// What names begin with that have another legal form, or an apostrophe in place of an accent, or no full
// stops, or no signs at all.
static std::array<std::string, 4> likely_beginnings(std::string_view name)
{
    std::string beginning, without_accents, without_stops;
    while (!name.empty()) {
        const std::string word = next_field(name, ' ');
        // Ends at the first legal form, wherever it stands: "Rossi S.r.l. Milano" gives "Rossi".
        if (is_legal_form(word))
            break;
        add_to_list(beginning, word, " ");
        add_to_list(without_accents, word.substr(0, word.find_last_not_of('\'') + 1), " ");
        add_to_list(without_stops, word.substr(0, word.find_last_not_of("'.") + 1), " ");
    }
    // From the least changed to the most: "F.lli Caffe' Srl" gives "F.lli Caffe'", then "F.lli
    // Caffe" twice, as stops are taken from the ends of words, and at last "FLLI CAFFE".
    // PartyOfLine::find tries them in this order and skips repeated ones.
    return {beginning, without_accents, without_stops, words_in(beginning)};
}

bool has_words_of(std::string_view text, std::string_view name)
{
    constexpr std::size_t fewest_letters = 4;  // legal forms have less
    // The blanks around the text let a word match as a whole, also at both ends: ROSSI isn't found
    // in ROSSINI.
    const std::string words = ' ' + words_in(text) + ' ', names = words_in(name);
    bool has_some = false;
    for (std::string_view rest = names; !rest.empty();) {
        const std::string word = next_field(rest, ' ');
        if (word.size() < fewest_letters)
            continue;
        if (words.find(' ' + word + ' ') == words.npos)
            return false;
        has_some = true;
    }
    // A name of short words alone proves nothing: BAR LUX has no word of four letters, so the
    // answer is false even for the same text. are_alike therefore compares the whole words first.
    return has_some;
}

bool are_alike(std::string_view one, std::string_view other)
{
    return words_in(one) == words_in(other) || has_words_of(one, other) || has_words_of(other, one);
}

bool is_called(const std::string& code, std::string_view name)
{
    const auto party = find_record(DBCF::by_code(code));
    const std::string own = words_in(party.characters(DBCF::CFDE)), listed = words_in(name);
    // Empty names are ruled out before, because any text starts with an empty one. ROSSI in a list
    // fits ROSSI MARIO here, and the other way round.
    return !own.empty() && !listed.empty()
        && (own.starts_with(listed) || listed.starts_with(own) || are_alike(own, listed));
}

std::int32_t find_numbered_party(std::string_view name, std::string& number)
{
    std::string found;
    for (const char kind : {'C', 'F'}) {
        std::string code = number;
        // find_named_card may answer 0 and leave a number that no card has, so the name has to
        // confirm each hit.
        if (find_named_card(DBPA::code, DBPA::party, kind, code) == 0 && is_called(code, name))
            add_to_list(found, code);
    }
    // If both a customer and a supplier fit, `found` is a list of two codes, which is no card's
    // code, and that shows there are several. `number` changes on success alone.
    if (found.empty() || !has_card_with_code(DBCF::code, found))
        return found.empty() ? refusal::nobody_called_so : refusal::several_called_so;
    number = found;
    return 0;
}

std::string missing_group(Code archive, ConstBytes line)
{
    constexpr std::size_t length = 2;
    const auto missing = [&](const auto& field, const auto& key) {
        const std::string code = utf8_to_capitals(stored::text(field.in(line)));
        const std::string group = first_letters(code, length);
        // A group is missing when neither the card nor its group is here: for "AB01" that is "AB".
        // A code of one or two letters is a group itself and needs none.
        return code.size() > group.size() && !has_record(key(code)) && !has_record(key(group)) ? group : "";
    };
    return archive == TBCT::code ? missing(TBCT::CTCD, TBCT::by_code)
        : archive == TBRG::code  ? missing(TBRG::CGCD, TBRG::by_code)
                                 : "";
}

// ---- The customer or supplier whom a line without a code means

using rules::Agreement;

static Agreement compare(const std::string& line, const std::string& party)
{
    // An empty side comes first, so that two empty fields don't count as the same.
    return line.empty() || party.empty() ? Agreement::missing
        : line == party                  ? Agreement::same
                                         : Agreement::other;
}

static std::string folded_text(
    RecordView<DBCF::Stored> party, const TypedField<DBCF::Stored, std::string>& field)
{
    return folded(party.characters(field));
}

// Also of a card whose name goes on in the second line.
static std::string whole_name(RecordView<DBCF::Stored> party)
{
    std::string name(trim_end(party.characters(DBCF::CFDE)));
    if (!party.blank(DBCF::CFDX))
        name.append(1, ' ').append(party.characters(DBCF::CFDX));
    return name;
}

// Empty where it proves nothing, as one that was mistyped or is all zeros. Those of other countries have the
// letters of theirs.
static std::string proving_vat_number(RecordView<DBCF::Stored> party)
{
    constexpr std::ptrdiff_t fewest_digits = 5;
    const std::string number
        = whole_vat_number(party[DBCF::CFPI], country_letters(DBCF::CFPI.id, party.bytes()));
    // A foreign number isn't put to the check of its digits; two leading signs that aren't digits
    // and at least five digits behind them are enough.
    const bool is_foreign = number.size() > 2 && !is_digit(number[0]) && !is_digit(number[1])
        && std::ranges::count_if(number, is_digit) >= fewest_digits;
    const bool is_good = rules::check_vat_number(number) == rules::VatNumber::good
        && number.find_first_not_of('0') != number.npos;
    return is_good || is_foreign ? number : std::string();
}

// One that repeats the VAT number, as lists have it for people too, proves no more than that does.
static std::string proving_tax_code(RecordView<DBCF::Stored> party)
{
    const std::string code = utf8_to_capitals(party[DBCF::CFcf]);
    const bool is_good
        = rules::check_tax_code(code) == rules::TaxCode::good && code.find_first_not_of('0') != code.npos;
    return is_good && code != proving_vat_number(party) ? code : std::string();
}

namespace {

enum class Among { usable, marked_as_deleted };

// Compares one line with the cards of one letter, either usable or deleted ones. The searches in
// find overlap on purpose: look_at judges a card by all the evidence, not by the index that led to
// it, so meeting it twice gives the same entry in `known`. An object is meant for one search, as
// its results stay in its fields.
class PartyOfLine {
public:
    PartyOfLine(RecordView<DBCF::Stored> line, Among among, char letter)
        : line(line)
        , among(among)
        , letter(letter)
        , name(whole_name(line))
        , vat_number(proving_vat_number(line))
        , tax_code(proving_tax_code(line))
    {
    }

    KnownCard find(std::int32_t last)
    {
        const auto look = [&](const auto& party) { look_at(party, last); };
        // Has to come first, since other_code asks for the holder with each card that look_at is
        // given.
        find_holder_of_other_code(last);
        for (const std::string& spelled : spellings(vat_number))
            for (const auto& party : scan(DBCF::by_vat_number(spelled)))
                look(party);
        if (!tax_code.empty())
            for (const auto& party : scan(DBCF::by_tax_code(tax_code)))
                look(party);
        if (!line.blank(DBCF::CFDE)) {
            for (const auto& party : scan(DBCF::by_name.beginning(line[DBCF::CFDE])))
                look(party);
            find_called(name, look);
        }
        const std::string there = line[DBCF::CFCA];
        if (!there.empty())  // its zeros count where no name has found him
            for (const std::string& code :
                line.blank(DBCF::CFDE) ? spellings_of_code(there) : std::vector {there})
                for (const auto& party : scan(DBCF::by_other_code(code)))
                    look(party);
        constexpr std::size_t fewest_letters = 4;
        std::string looked_up = name;
        for (const std::string& beginning : likely_beginnings(name))
            if (known.empty() && beginning.size() >= fewest_letters
                && std::exchange(looked_up, beginning) != beginning)
                for (const auto& party : scan(DBCF::by_name.beginning(to_utf8(beginning))))
                    look(party);
        if (known.empty())
            return {};
        // Where several are called so, a name alone means none of them.
        const bool is_name_enough = namesakes.size() <= 1;
        const auto is_sure = [&](const auto& one) {
            return one.second.is_sure && (is_name_enough || !known_by_name.contains(one.first));
        };
        const auto sure = std::ranges::find_if(known, is_sure);
        // Without a sure card the one with the lowest code is returned as a suggestion. Two sure
        // ones, such as two cards with the same VAT number, also give the first of them, but as
        // unsure.
        KnownCard found = sure == known.end() ? known.begin()->second : sure->second;
        found.is_sure = std::ranges::count_if(known, is_sure) == 1;
        return found;
    }

private:
    // Cards mostly have it without the letters of their country.
    static std::vector<std::string> spellings(const std::string& vat_number)
    {
        constexpr std::size_t of_country = 2;
        if (vat_number.empty())
            return {};
        // An index finds what the card has in its field, so a number with letters is looked for
        // both ways: DE123456789 and 123456789.
        return is_digit(vat_number[0]) ? std::vector {vat_number}
                                       : std::vector {vat_number, vat_number.substr(of_country)};
    }

    bool has_code_but_for_zeros(const Filed<DBCF::Stored>& party) const
    {
        const std::string there = folded_text(line, DBCF::CFCA), here = folded_text(party, DBCF::CFCA);
        // Such as 0012 and 12. Equal codes are left out, for they need no allowance.
        return there != here && (is_but_for_zeros(there, here) || is_but_for_zeros(here, there));
    }

    bool differs(const Filed<DBCF::Stored>& party, const TypedField<DBCF::Stored, std::string>& field) const
    {
        // An empty field on either side is no difference.
        return compare(folded_text(line, field), folded_text(party, field)) == Agreement::other;
    }

    bool is_among_them(const Filed<DBCF::Stored>& party) const
    {
        return party[any_card::deleted] == (among == Among::marked_as_deleted);
    }

    // Who alone had it before the file.
    void find_holder_of_other_code(std::int32_t last)
    {
        if (line.blank(DBCF::CFCA))
            return;
        int holders = 0;
        for (const auto& party : scan(DBCF::by_other_code(line[DBCF::CFCA])))
            if (is_among_them(party) && party.id <= last && party[DBCF::CFCD].starts_with(letter)
                && !differs(party, DBCF::CFCA)) {
                holder = party.id;
                ++holders;
            }
        // A code that several cards had before the file points to none of them.
        if (holders > 1)
            holder = 0;
    }

    // Customers and suppliers are often counted apart. Of a line that doesn't say which of them it means, the
    // code proves nothing beside another name.
    Agreement other_code(const Filed<DBCF::Stored>& party, Agreement name, std::int32_t last) const
    {
        const bool has_code
            = !line.blank(DBCF::CFCA) && !party.blank(DBCF::CFCA) && !differs(party, DBCF::CFCA);
        if (party.id > last && has_code && name == Agreement::same)
            return Agreement::same;  // a line of this file has made him, and another corrects it
        // Zeros are allowed for just when nobody has the code as written. The match is then
        // partial, or counts against the card if the line has no code of ours and the name doesn't
        // agree.
        if (holder == 0 && has_code_but_for_zeros(party))
            return line.blank(DBCF::CFCD) && name != Agreement::same ? Agreement::other : Agreement::in_part;
        const bool may_be_other_kind = line.blank(DBCF::CFCD) && name == Agreement::other;
        // Once there is a holder, any other card gets `other`, even one whose own field is empty.
        // The holder gets it too if the line has no code of ours and names somebody else.
        return party.id == holder && !may_be_other_kind ? Agreement::same
            : holder != 0 || differs(party, DBCF::CFCA) ? Agreement::other
                                                        : Agreement::missing;
    }

    Agreement name_of(const Filed<DBCF::Stored>& party, bool is_same_name) const
    {
        const Agreement first = compare(folded_text(line, DBCF::CFDE), folded_text(party, DBCF::CFDE));
        const bool is_in_part = first == Agreement::same && differs(party, DBCF::CFDX);
        const bool is_completed = has_completed_name(party) || differ_by_legal_form(name, whole_name(party));
        // The order matters: equal words win over a second line that was parted elsewhere, and a
        // partial match wins over `first`, which would call a completed name another one.
        return is_same_name || has_same_words(party) ? Agreement::same
            : is_in_part || is_completed             ? Agreement::in_part
                                                     : first;
    }

    // NICCOLO' is Niccolò.
    bool has_same_words(const Filed<DBCF::Stored>& party) const
    {
        return !name.empty() && words_in(name) == words_in(whole_name(party));
    }

    // "Bar Lux di Rossi", where lists go on to say "Bar Lux".
    bool has_completed_name(const Filed<DBCF::Stored>& party) const
    {
        // The blank behind the name makes it end with a whole word: "Bar Lux" is completed by "Bar
        // Lux di Rossi" and not by "Bar Luxor". A different CFin rules it out.
        return folded(whole_name(party)).starts_with(folded(name) + ' ') && !differs(party, DBCF::CFin);
    }

    Agreement place_of(const Filed<DBCF::Stored>& party) const
    {
        const Agreement town = compare(folded_text(line, DBCF::CFlo), folded_text(party, DBCF::CFlo));
        // Another town stays `other`. In the same town, or where one side has none, a different
        // CFin lowers the agreement to a partial one.
        return town != Agreement::other && differs(party, DBCF::CFin) ? Agreement::in_part : town;
    }

    void look_at(const Filed<DBCF::Stored>& party, std::int32_t last)
    {
        const std::string code = party[DBCF::CFCD];
        if (!is_among_them(party) || !code.starts_with(letter))
            return;
        const bool is_same_name = !name.empty() && folded(name) == folded(whole_name(party));
        const Agreement name_there = name_of(party, is_same_name);
        const rules::PartyEvidence evidence {.vat_number = compare(vat_number, proving_vat_number(party)),
            .tax_code = compare(tax_code, proving_tax_code(party)),
            .other_code = other_code(party, name_there, last),
            .name = name_there,
            .place = place_of(party),
            .line_has_number = !vat_number.empty() || !tax_code.empty()};
        const rules::MeantParty meant = rules::whom_a_line_means(evidence);
        // Counted before the cards that the line can't mean are dropped: a namesake whose numbers
        // rule it out still shows that the name alone isn't enough.
        if (name_there == Agreement::same)
            namesakes.insert(code);
        if (rules::has_name_alone(evidence))
            known_by_name.insert(code);
        KnownCard card {code, joined_words({party[DBCF::CFDE], party[DBCF::CFDX]}, " "),
            meant == rules::MeantParty::this_one};
        // Lines of one file that differ are different parties.
        if (meant == rules::MeantParty::another || (party.id > last && !card.is_sure))
            return;
        // From here on `kept` gets the fields where the card and the line differ without meaning
        // different things, such as another spelling of the name or lost zeros.
        const bool is_respelt = has_same_words(party) && rules::has_name_alone(evidence);
        if ((is_same_name || is_respelt) && differs(party, DBCF::CFDE))  // or parted elsewhere
            card.kept = {DBCF::CFDE, DBCF::CFDX};
        if (has_code_but_for_zeros(party))
            card.kept.push_back(DBCF::CFCA);
        // The line has something in this field that proves nothing, as differs needs both sides
        // filled, while the card has a number that does. So the card's one goes on the list; the
        // tax code below is treated alike.
        if (vat_number.empty() && !proving_vat_number(party).empty() && differs(party, DBCF::CFPI))
            card.kept.push_back(DBCF::CFPI);
        if (tax_code.empty() && !proving_tax_code(party).empty() && differs(party, DBCF::CFcf))
            card.kept.push_back(DBCF::CFcf);
        known[code] = card;
    }

    const RecordView<DBCF::Stored> line;
    const Among among;
    const char letter;
    const std::string name;
    const std::string vat_number;
    const std::string tax_code;
    std::int32_t holder = 0;  // of its other code
    std::map<std::string, KnownCard> known;
    std::set<std::string> namesakes;
    std::set<std::string> known_by_name;  // and by nothing else
};

}

KnownCard find_same_party(RecordView<DBCF::Stored> line, std::int32_t last)
{
    // A line without a code may mean a customer or a supplier, so both letters are tried;
    // otherwise the first letter of its code decides.
    const std::string letters
        = line.blank(DBCF::CFCD) ? "CF" : to_capitals(line.characters(DBCF::CFCD)).substr(0, 1);
    KnownCard perhaps;
    for (const Among among : {Among::usable, Among::marked_as_deleted}) {
        for (const char letter : letters) {
            const KnownCard known = PartyOfLine(line, among, letter).find(last);
            // A sure card ends the search at once, so a sure customer is returned before suppliers
            // are looked at. Deleted cards get their turn when the usable ones haven't given even
            // an unsure one.
            if (known.is_sure)
                return known;
            if (perhaps.code.empty())
                perhaps = known;
        }
        if (!perhaps.code.empty())
            break;
    }
    return perhaps;
}

KnownCard find_article_without_code(RecordView<DBMG::Stored> line, std::int32_t last)
{
    constexpr std::size_t longest_barcode = 13;
    const auto articles_with = [last](const auto& key) {
        std::vector<Filed<DBMG::Stored>> found;
        // Articles that lines of the same file have made are left out, so two lines without a code
        // aren't taken for one article.
        for (const auto& article : scan(key))
            if (!article[any_card::deleted] && article.id <= last)
                found.push_back(article);
        return found;
    };
    const std::string barcode = utf8_to_capitals(line[DBMG::barcode]),
                      alternative = utf8_to_capitals(line[DBMG::alternative_code]);
    const auto has_barcode
        = [&](const std::string& code) { return !articles_with(DBMG::by_barcode(code)).empty(); };
    std::vector<Filed<DBMG::Stored>> called;
    if (!barcode.empty()) {
        const std::string whole = code_with_zeros(barcode, longest_barcode, has_barcode);
        // If no article has the barcode with zeros put before it, it is looked for as it was
        // written.
        called = articles_with(DBMG::by_barcode(whole.empty() ? barcode : whole));
        if (called.empty() && is_ean13(barcode))  // which may be our code, as ISBNs are
            called = articles_with(DBMG::by_code(barcode));
    }
    if (called.empty() && !alternative.empty()) {
        called = articles_with(DBMG::by_alternative_code(alternative));
        std::erase_if(called, [&](const auto& article) {
            return !barcode.empty() && !article.blank(DBMG::barcode);  // it has another one
        });
    }
    // None or several: nothing is returned, not even as unsure. The one article that is left is
    // sure.
    if (called.size() != 1)
        return {};
    return {called[0][DBMG::MGCD], called[0][DBMG::description], true, {DBMG::description}};
}

std::int32_t find_listed_article(RecordView<DBMG::Stored> article)
{
    const auto supplier = [](RecordView<DBMG::Stored> of) {
        return std::string(of[DBMG::supplier[rules::supplier_in_use(of)]][DBMG::Supplier::party]);
    };
    const std::string suppliers_code = article[DBMG::alternative_code];
    const bool has_barcode_alone = suppliers_code.empty() && company_status()[SYST::automatic_article_codes];
    const auto is_like = [&](RecordView<DBMG::Stored> one) {
        // Two barcodes that differ tell sizes apart; where one of them is blank, the articles can
        // still be the same.
        const bool is_other_size = !one.blank(DBMG::barcode) && !article.blank(DBMG::barcode)
            && one[DBMG::barcode] != article[DBMG::barcode];
        return !one[any_card::deleted] && !one.blank(DBMG::catalogue_date) && rules::is_normal_article(one)
            && one[DBMG::alternative_code] == suppliers_code && supplier(one) == supplier(article)
            && !is_other_size;
    };
    // The article has to meet the conditions itself, or nothing could be compared with it. Where
    // codes are made automatically and the supplier's is missing, the barcode is all there is to
    // search by, so it can't be blank.
    if (!is_like(article) || (has_barcode_alone && article.blank(DBMG::barcode)))
        return 0;
    const auto key = has_barcode_alone ? DBMG::by_barcode(article[DBMG::barcode])
        : suppliers_code.empty()       ? DBMG::by_code(article[DBMG::MGCD])
                                       : DBMG::by_alternative_code(suppliers_code);
    std::int32_t found = 0;
    for (const auto& one : scan(key))
        if (is_like(one) && std::exchange(found, one.id) != 0)
            return 0;
    return found;
}

}

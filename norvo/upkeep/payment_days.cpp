/*
 * Works out the instalments of payment terms from a list's description, its columns of days and
 * the stored card. The description is cut into words and read as days from the invoice, or as
 * nothing once a word is unknown. complete_payment_days then weighs the three sources: usable
 * columns come first, then the card's own days while the description is the same, then the
 * description. Days counted from the invoice are turned into distances before they are written,
 * and each field written is also added to the line.
 */
#include "norvo/upkeep/payment_days.h"

#include "common/lists.h"
#include "kt4/base/text.h"
#include "rules/charges.h"
#include "rules/due_dates.h"

#include <algorithm>
#include <numeric>
#include <optional>
#include <vector>

namespace norvo {

namespace {

struct DueDays {
    std::vector<int> days;  // of each instalment, from the invoice
    bool is_month_end = false;
};

}

// ---- In words

static bool is_one_of(std::string_view word, std::initializer_list<std::string_view> words)
{
    return std::ranges::count(words, word) > 0;
}

// Digits, letters or another sign, which it takes off the text.
static std::string_view next_word(std::string_view& text)
{
    // Text with nothing but separators is emptied here, so the word comes back empty and ends the
    // caller's loop.
    text.remove_prefix(std::min(text.find_first_not_of(" /-,"), text.size()));
    const auto is_letter = [](char sign) { return sign >= 'A' && sign <= 'Z'; };
    std::size_t length = std::ranges::find_if_not(text, is_digit) - text.begin();
    if (length == 0)
        length = std::ranges::find_if_not(text, is_letter) - text.begin();
    // Digits and letters part without a blank, so "30GG" gives "30" and then "GG". Another sign
    // comes off alone, which keeps the loop moving.
    const std::string_view word = text.substr(0, std::max<std::size_t>(length, 1));
    text.remove_prefix(word.size());
    return word;
}

// Capitals without full stops, and "FM" for "fine mese".
static std::string plain_letters(std::string_view description)
{
    std::string letters = to_capitals(description);
    std::erase(letters, '.');
    if (const auto at = letters.find("FINE MESE"); at != letters.npos)
        letters.replace(at, 9, "FM");
    return letters;
}

// "RIBA 30/60/90 GG FM". None where it names no days, or has a word that may change them.
static std::optional<DueDays> due_days_in(std::string_view rest)
{
    DueDays due;
    bool is_on_sight = false, is_direct = false, says_days = false, are_months = true;
    for (std::string_view word = next_word(rest); !word.empty(); word = next_word(rest)) {
        if (is_digit(word[0])) {
            // More than three digits become -1, which the next test refuses along with days that
            // don't rise: "30/30" gives nothing, while a first 0 passes.
            const int days = word.size() > 3 ? -1 : std::stoi(std::string(word));
            if (days <= (due.days.empty() ? -1 : due.days.back()))
                return {};
            are_months &= days % 30 == 0;
            if (due.is_month_end && !are_months)
                return {};  // "fine mese 10" is the tenth of the next one
            due.days.push_back(days);
        } else if (is_one_of(word, {"FM", "DFFM"})) {
            due.is_month_end = true;
        } else if (is_one_of(word, {"GG", "GIORNI"})) {
            says_days = true;
        } else if (is_one_of(word, {"VISTA", "ANTICIPATO"})) {
            is_on_sight = true;
        } else if (word == "RIMESSA") {
            is_direct = true;
        } else if (!is_one_of(word,
                       {"RIBA", "RB", "RIC", "RICEVUTA", "RICEVUTE", "BANC", "BANCARIA", "BANCARIE",
                           "BANCARIO", "BONIFICO", "BB", "SDD", "RID", "ADDEBITO", "DIRETTO", "DIRETTA",
                           "ASSEGNO", "SBF", "A", "DATA", "FATTURA", "FATT", "DF"})) {
            return {};
        }
    }
    // "RIMESSA DIRETTA" or a bare "FM" falls due at day 0, the latter at the month's end. With
    // "GG" but no number, the days are missing and it is refused below.
    if (due.days.empty() && !says_days && (is_on_sight || is_direct || due.is_month_end))
        return DueDays {{0}, due.is_month_end};
    // In "3 RiBa 30/60/90 gg" the first number counts them.
    const bool are_days
        = due.days.size() == 1 || std::ranges::all_of(due.days, [](int days) { return days % 15 == 0; });
    // Without "GG" only multiples of 30 count as days: "30/60" passes and "15/45" needs the word.
    // With it, a single number may be anything, but several must be multiples of 15, so the 3 of
    // "3 RIBA 30/60/90 GG" has the whole refused.
    const bool is_plain = !is_on_sight && (are_months || (says_days && are_days));
    if (due.days.empty() || due.days.size() > rules::most_instalments || !is_plain)
        return {};
    return due;
}

// ---- In columns

static std::vector<int> distances(const std::vector<int>& days)
{
    // The first step is the first day itself: 30, 60, 90 gives 30, 30, 30, and 30, 90 gives 30,
    // 60.
    std::vector<int> steps(days.size());
    std::adjacent_difference(days.begin(), days.end(), steps.begin());
    return steps;
}

static void put(const auto& field, int value, RecordRef<TBPG::Stored> terms, ListCells& line)
{
    terms.set(field, value);
    line.add(field);
}

// Regular ones have the places of the first two.
static void take(const std::vector<int>& steps, RecordRef<TBPG::Stored> terms, ListCells& line)
{
    // Regular means that every step from the third on repeats the one before. 30, 60, 60 is
    // regular and keeps 30 and 60; 30, 30, 60 needs all its places.
    const bool is_regular = steps.size() < 3 || std::equal(steps.begin() + 2, steps.end(), steps.begin() + 1);
    const std::size_t places = is_regular ? std::min<std::size_t>(steps.size(), 2) : steps.size();
    put(TBPG::CPnr, static_cast<int>(steps.size()), terms, line);
    put(TBPG::CPTI, is_regular ? lcpt::regular : lcpt::one_by_one, terms, line);
    // Places beyond those used are set to 0, so that no day of earlier terms remains.
    for (std::size_t i = 0; i < TBPG::CPI.size(); ++i)
        put(TBPG::CPI[i], i < places ? steps[i] : 0, terms, line);
}

static bool is_paid_at_once(int kind)
{
    using enum rules::PaymentKind;
    const auto paid = static_cast<rules::PaymentKind>(kind);
    return paid == cash || paid == cheque || paid == on_delivery;
}

bool complete_payment_days(std::string_view description, RecordRef<TBPG::Stored> terms,
    RecordView<TBPG::Stored> known, ListCells& line, DayColumns columns)
{
    const std::string letters = plain_letters(description);
    const auto due = due_days_in(letters);
    std::vector<int> listed;
    for (const auto& days : TBPG::CPI)
        if (line.says(days))
            listed.push_back(terms[days]);
    // Zeros at the end are empty places: 30, 60, 0 becomes 30, 60. A lone 0 means payment at the
    // invoice and stays, unless the description names the days itself.
    while (!listed.empty() && listed.back() == 0 && (due || listed.size() > 1))
        listed.pop_back();

    // Columns without a figure don't empty the card's.
    const int count = terms[TBPG::CPnr];
    const bool has_day = !terms.blank(TBPG::CPTG);
    if (count == 0)
        line.leave_out(TBPG::CPnr);
    if (!has_day)
        line.leave_out(TBPG::CPTG);
    if (listed.empty())
        for (const auto& days : TBPG::CPI)
            line.leave_out(days);

    const bool has_days = !known.blank(TBPG::CPnr) || !known.blank(TBPG::CPI1);
    // Same description, or none, and a card that has days: those aren't replaced by what the
    // description says.
    const bool stays = has_days
        && (terms.blank(TBPG::CPDE)
            || to_capitals(terms.characters(TBPG::CPDE)) == to_capitals(known.characters(TBPG::CPDE)));
    if (due && !stays && !has_day)
        put(TBPG::CPTG, due->is_month_end ? lcpg::month_end : lcpg::invoice_day, terms, line);
    if (!has_days)
        put(TBPG::CPTI, lcpt::regular, terms, line);

    const bool has_second = line.has(TBPG::CPI2);
    // A count of two or more with only the first day is too little to go by, and is left to the
    // card or the description.
    if (!listed.empty() && (count < 2 || has_second)) {
        const bool is_each_listed = count == 0 || count == std::ssize(listed);
        // less_equal makes equal neighbours fail the test, so 30, 60, 90 is read as days from the
        // invoice but 30, 30 as distances, whatever the caller says of the columns.
        const bool are_from_invoice = columns == DayColumns::from_invoice
            && std::ranges::is_sorted(listed, std::ranges::less_equal());
        if (is_each_listed && (!has_days || (are_from_invoice && has_second)))
            take(are_from_invoice ? distances(listed) : listed, terms, line);
        // The days are known here, but an "FM" in a description that couldn't be read, with no day
        // given, still needs a person.
        return stays || due || has_day || letters.find("FM") == letters.npos;
    }
    if (stays)
        return true;
    // The description is used only if the line's count and first day don't contradict it: 3 and 30
    // agree with "30/60/90", 2 and 30 don't.
    const bool agrees = due && (count == 0 || count == std::ssize(due->days))
        && (listed.empty() || listed[0] == due->days[0]);
    if (agrees)
        take(distances(due->days), terms, line);
    return agrees || (listed.empty() && is_paid_at_once(terms[TBPG::CPtp]));
}

}

/*
 * Decides whether a person must be asked before a document gets its number. Series finds the
 * confirmed documents that share counter, year and suffix with a head, and the open items whose
 * references fit the same count. The functions below it compare the number with the one before, to
 * leave out what was agreed to already, and those that ask put the holder's name into the
 * question. No agreement is stored here: it is read from the documents themselves.
 */
#include "norvo/sales/taken_numbers.h"

#include "common/backup.h"
#include "common/lists.h"
#include "database/records.h"
#include "database/transaction.h"
#include "norvo/accounting/reasons.h"
#include "norvo/sales/replaced_archive.h"
#include "norvo/session/alerts.h"
#include "norvo/trade/numbering.h"
#include "records/DBPA.h"

#include <charconv>

namespace norvo {

namespace {

struct NumberHolder {
    std::int32_t number = 0;
    std::string name;  // of the customer
};

// The documents that are counted with this one.
class Series {
public:
    explicit Series(DocumentHead head)
        : head(head)
        , counter(counter_of(head[DBDF::type], head[DBDF::previous_year]).id)
        , year(calendar_date(head[DBDF::date]).year)
        , is_invoiced(is_posted_to_the_ledger(kind_of(head)))
    {
    }

    std::vector<NumberHolder> issued(std::int32_t number) const
    {
        std::vector<NumberHolder> found;
        for (const auto& other : scan(DBDF::by_number(number)))
            if (is_counted_along(other))
                found.push_back({number, other[DBDF::name]});
        return found;
    }

    // With any suffix: somebody has begun to count from here.
    bool has_counted(std::int32_t number) const
    {
        for (const auto& other : scan(DBDF::by_number(number)))
            if (has_same_counter(other))
                return true;
        return false;
    }

    // In an archive whose place an older copy has taken, and by somebody else. New customers may have got
    // other codes since.
    std::string lost_holder(std::int32_t number, const std::string& customer) const
    {
        for (const Record<DBDF::Stored>& other : issued_in_replaced(number))
            if (is_counted_along(other) && other[DBDF::name] != customer)
                return other[DBDF::name];
        return {};
    }

    // The last of the invoices that were brought along while they were open, from this number on.
    NumberHolder last_from_elsewhere() const
    {
        NumberHolder last;
        if (!is_invoiced)
            return last;
        for (const auto& item : scan(DBPA::by_number())) {
            const std::int32_t number = number_of(item);
            // An item that belongs to a document here is left out. The 0 of number_of never
            // passes, since it isn't above last.number, and of two equal numbers the first stays.
            if (number >= head[DBDF::number] && number > last.number && !is_of_document(item, number))
                last = {number, find_record(DBCF::by_code(item[DBPA::party]))[DBCF::CFDE]};
        }
        return last;
    }

private:
    bool is_counted_along(DocumentHead other) const
    {
        return other[DBDF::suffix] == head[DBDF::suffix] && has_same_counter(other);
    }

    bool has_same_counter(DocumentHead other) const
    {
        // For what is posted to the ledger the mark of the previous year may differ, as long as
        // both documents lead to the same counter.
        return other[DBDF::confirmed] && calendar_date(other[DBDF::date]).year == year
            && (is_invoiced || other[DBDF::previous_year] == head[DBDF::previous_year])
            && counter_of(other[DBDF::type], other[DBDF::previous_year]).id == counter;
    }

    // 0 where it isn't of this series. Others write "40/2026" for "40".
    std::int32_t number_of(RecordView<DBPA::Stored> item) const
    {
        const bool is_credit = kind_of(head) == rules::DocumentKind::credit_note;
        if (calendar_date(item[DBPA::document_date]).year != year || !item[DBPA::party].starts_with('C')
            || (ReadCausCont(item[DBPA::reason]) == lcat::sales_credit_note) != is_credit)
            return 0;
        const std::string reference = item[DBPA::document];
        // from_chars stops behind the digits: "40/2026" gives 40 and the rest "/2026". Without
        // leading digits, or with too many for 32 bits, the number stays 0.
        std::int32_t number = 0;
        const char* const end = reference.data() + reference.size();
        const std::string_view rest(std::from_chars(reference.data(), end, number).ptr, end);
        const std::string suffix = head[DBDF::suffix];
        // In 2026 a head without a suffix accepts "40" and "40/2026" but not "40/B"; a head with
        // the suffix B accepts "40/B" alone.
        const bool has_suffix
            = suffix.empty() ? rest.empty() || rest == "/" + std::to_string(year) : rest == "/" + suffix;
        return has_suffix ? number : 0;
    }

    bool is_of_document(RecordView<DBPA::Stored> item, std::int32_t number) const
    {
        // Neither suffix nor counter is compared: a confirmed document with the item's number,
        // party and year is enough.
        for (const auto& other : scan(DBDF::by_number(number)))
            if (other[DBDF::confirmed] && other[DBDF::party] == item[DBPA::party]
                && calendar_date(other[DBDF::date]).year == year)
                return true;
        return false;
    }

    const DocumentHead head;
    const std::int32_t counter;
    const int year;
    const bool is_invoiced;
};

}

// Two documents with the number before: somebody has agreed to count over those that are there.
static NumberHolder find_holder(DocumentHead next)
{
    const Series series(next);
    const std::int32_t number = next[DBDF::number];
    // If 41 is there already and 40 once, the holder of 41 is told. After a yes there are two with
    // 41, so 42 finds two before it and passes without a question.
    if (const auto issued = series.issued(number); !issued.empty() && series.issued(number - 1).size() < 2)
        return issued.front();
    // Open items matter only where the count begins. Once the number before has been used, with
    // any suffix, a higher number from elsewhere no longer raises the question.
    return series.has_counted(number - 1) ? NumberHolder() : series.last_from_elsewhere();
}

std::optional<std::string> holder_of_number(DocumentHead next)
{
    const auto issued = Series(next).issued(next[DBDF::number]);
    return issued.empty() ? std::nullopt : std::optional(issued.front().name);
}

std::string place_of_last_number(DocumentHead next)
{
    return "Vendite > Tabelle > Tipi di documento, tipo "
        + counter_of(next[DBDF::type], next[DBDF::previous_year])[TBTD::TDCD] + ", Ultimo numero";
}

// Nobody where the number before has gone to another customer, too: somebody has agreed to that.
static std::string newly_lost_holder(DocumentHead next)
{
    const Series series(next);
    const std::int32_t number = next[DBDF::number];
    const std::string lost = series.lost_holder(number, next[DBDF::name]);
    const auto before = lost.empty() ? std::vector<NumberHolder>() : series.issued(number - 1);
    // The number before is tested against the name it has now. If 40 is one customer's here and
    // was another's in the replaced archive, the loss was agreed to then, and 41 isn't asked
    // about.
    const bool is_agreed = !before.empty() && !series.lost_holder(number - 1, before.front().name).empty();
    return is_agreed ? "" : lost;
}

bool agrees_with_lost_numbers(const std::vector<DocumentHead>& next)
{
    // The first loss found decides for the whole list: its answer is returned, and later documents
    // aren't looked at.
    for (const DocumentHead document : next)
        if (const std::string lost = newly_lost_holder(document); !lost.empty())
            return agreed(MGetString(text_id::BKNG, {std::to_string(document[DBDF::number]), lost}),
                "&Numera lo stesso");
    return true;
}

// The document that has the number is a colleague's, and was stored after this one had asked for its own.
static bool was_just_counted(DocumentHead next)
{
    // The transaction lives until the return, so the last number is read inside it. If this head
    // came with 41 and the last one issued is 41 by now, its number is out of date and needs no
    // question.
    const Transaction nobody_writes;
    return last_issued(next[DBDF::type]).number >= next[DBDF::number];
}

bool agrees_with_number(DocumentHead next)
{
    // A head without a customer has no name to compare with the lost holders, so this question is
    // left out for it.
    if (!next.blank(DBDF::party) && !agrees_with_lost_numbers({next}))
        return false;
    const NumberHolder holder = find_holder(next);
    if (holder.number == 0 || was_just_counted(next))
        return true;
    const std::string number = std::to_string(next[DBDF::number]);
    return agreed("Il prossimo numero è " + number + ", ma quest'anno c'è già il numero "
            + std::to_string(holder.number) + ", di " + holder.name
            + ". Se viene da un altro programma, scrivi l'ultimo numero usato lì in "
            + place_of_last_number(next) + ". Vuoi numerare lo stesso da " + number + "?",
        "&Numera lo stesso");
}

}

// The numbers of a VAT register: each is given once a year, and the register remembers the last.
#include "database/postings/ledger.h"

#include "common/ledger.h"
#include "records/SYST.h"
#include "records/TBRV.h"

namespace database {

namespace {

// A register's last number and date in the VAT year of an entry.
class Counter {
public:
    Counter(Books& books, EntryHead head)
        : books(books)
        , head(head)
        , vat_register(books.find(TBRV::by_code(head[DBPN::vat_register])))
        , of_next_year(calendar_date(head[DBPN::date]).year == books.status()[SYST::vat_year] + 1)
    {
    }

    bool exists() const { return vat_register.has_value(); }
    std::int32_t last() const { return (*vat_register)[number_field()]; }
    DayNumber last_date() const { return (*vat_register)[date_field()]; }
    std::int32_t first() const { return (*vat_register)[first_field()]; }
    void set_first(std::int32_t number) { vat_register->set(first_field(), number); }
    void store(std::int32_t number, DayNumber date)
    {
        vat_register->set(number_field(), number).set(date_field(), date);
        books.write(*vat_register);
    }

    // The other entries of that register and year, until `visit` answers false.
    template <class Visit> void each_other(const Visit& visit) const
    {
        const std::string code = head[DBPN::vat_register];
        const int year = calendar_date(head[DBPN::date]).year;
        books.each(DBPN::by_register(code, Kt2ToDate(year, 1, 1)),
            DBPN::by_register(code, Kt2ToDate(year, 12, 31)),
            [&](const Filed<DBPN::Stored>& other) { return other.id == head[DBPN::number] || visit(other); });
    }

private:
    TypedField<TBRV::Stored, std::int32_t> number_field() const
    {
        return of_next_year ? TBRV::last_protocol_next_year : TBRV::last_protocol;
    }
    TypedField<TBRV::Stored, holds::Date> date_field() const
    {
        return of_next_year ? TBRV::last_date_next_year : TBRV::last_date;
    }

    TypedField<TBRV::Stored, std::int32_t> first_field() const
    {
        return of_next_year ? TBRV::first_protocol_next_year : TBRV::first_protocol;
    }

    Books& books;
    EntryHead head;
    std::optional<Filed<TBRV::Stored>> vat_register;
    bool of_next_year;
};

}

static bool is_taken(const Counter& counter, std::int32_t protocol)
{
    bool taken = false;
    if (protocol <= counter.last())
        counter.each_other([&](EntryHead other) { return !(taken = other[DBPN::protocol] == protocol); });
    return taken;
}

// The last number goes back to the register, and with it those before it that were free already, or the next
// entry would leave a gap. A register without entries begins where it did before, or where somebody has set
// it. The only entry that comes again under its number, on another day, has begun nothing.
static void give_back(Books& books, EntryHead head, bool comes_again)
{
    Counter counter(books, head);
    if (!counter.exists())
        return;
    std::int32_t last = counter.last();
    DayNumber date = counter.last_date();
    const bool knows_first = counter.first() > 0;  // else an earlier version has begun the register
    if (!knows_first || date == head[DBPN::date] || last == head[DBPN::protocol]) {
        std::int32_t highest = 0;
        std::int32_t lowest = head[DBPN::protocol];
        date = 0;
        counter.each_other([&](EntryHead other) {
            highest = std::max(highest, other[DBPN::protocol]);
            lowest = std::min(lowest, other[DBPN::protocol]);
            date = other[DBPN::date];
            return true;
        });
        if (!knows_first && lowest > 0)
            counter.set_first(lowest);
        const std::int32_t before_first = counter.first() > 0 ? counter.first() - 1 : last - 1;
        if (last == head[DBPN::protocol] && last > 0)
            last = std::min(highest > 0 ? highest : before_first, last);
        if (highest == 0 && !comes_again)
            counter.set_first(0);
    }
    counter.store(last, date);
}

// What a new entry proposed may have been taken meanwhile; a number that someone changed is meant.
static void take(Books& books, StoredEntry& entry, const StoredEntry* before)
{
    Counter counter(books, entry.head);
    if (!counter.exists())
        books.refuse(refusal::register_missing);
    std::int32_t protocol = entry.head[DBPN::protocol];
    const bool taken = protocol > 0 && is_taken(counter, protocol);
    if (taken && before)
        books.refuse(refusal::protocol_taken);
    if (taken || protocol <= 0) {
        if (counter.last() == INT32_MAX)
            books.refuse(refusal::protocol_taken);
        protocol = counter.last() + 1;
    }
    entry.head.set(DBPN::protocol, protocol);
    if (counter.last_date() == 0 && counter.first() == 0)
        counter.set_first(protocol);
    counter.store(std::max(counter.last(), protocol), std::max(counter.last_date(), entry.head[DBPN::date]));
}

static bool has_protocol(const StoredEntry* entry)
{
    return entry && entry->head[DBPN::type] != DBPN::general;
}

void post_protocol(Books& books, const StoredEntry* before, StoredEntry* after)
{
    const auto number = [](EntryHead head) {
        return std::tuple(
            head[DBPN::vat_register], calendar_date(head[DBPN::date]).year, head[DBPN::protocol]);
    };
    const bool comes_again
        = has_protocol(before) && has_protocol(after) && number(before->head) == number(after->head);
    if (comes_again && before->head[DBPN::date] == after->head[DBPN::date])
        return;
    if (has_protocol(before))
        give_back(books, before->head, comes_again);
    if (has_protocol(after))
        take(books, *after, before);
}

}

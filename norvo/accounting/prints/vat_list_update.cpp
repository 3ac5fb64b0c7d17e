/*
 * Adds up the VAT amounts of the invoices in a period by customer and supplier, and writes them on
 * the cards together with the year and last day they stand for. aggiorna_dati_elenco_cf first lets
 * sum_journal gather the sums in memory, changing nothing stored; then store_sums writes cards and
 * company status in one transaction. One Job runs through both phases, and stopping it in either
 * gives up the whole update.
 */
#include "norvo/accounting/prints/vat_list_update.h"

#include "common/errors.h"
#include "common/year-books.h"
#include "database/network/watched.h"
#include "database/transaction.h"
#include "kt4/base/format.h"
#include "norvo/accounting/prints/vat_sums.h"
#include "norvo/accounting/vat_terms.h"
#include "norvo/prints/job.h"
#include "norvo/session/company_records.h"
#include "norvo/session/records.h"
#include "rules/vat_lists.h"

namespace norvo {

namespace {

// What goes on one card: data into the first vat_block, each part of list into the vat_list field
// of the same index. A blank one clears a card.
struct PartySums {
    Record<rules::VatData> data;
    std::array<Record<rules::VatList>, std::size(DBCF::vat_list)> list;
};

using SumsByParty = std::map<std::string, PartySums>;

}

// Documents of earlier years count only among the VAT data, those of later years not at all.
static void count_invoice(const database::StoredEntry& entry, int year, SumsByParty& parties)
{
    const std::string party = database::party_of(entry);
    const DayNumber date = database::document_date_of(entry.head);
    const int its_year = calendar_date(date).year;
    if (!database::is_party(party) || its_year > year)
        return;
    // Makes the entry if it is new, so a party with nothing but invoices of earlier years is also
    // counted in the closing message.
    PartySums& sums = parties[party];
    // The flag on the entry picks the part, not the date: an invoice dated within the year but
    // marked of_earlier_years goes among the changes.
    auto& listed = sums.list[entry.head[DBPN::of_earlier_years] ? rules::earlier_years_changes
                                                                : rules::years_operations];
    // Counts the document once, without amounts; the lines then bring the amounts. An invoice with
    // three VAT lines makes four calls, of which just this one is marked as a document.
    rules::do_agg_dati_iva({.date = date, .has_amounts = false, .is_document = true}, sums.data, 1, year);
    for (const auto& line : vat_lines(find_record(TBRV::by_code(entry.head[DBPN::vat_register])), entry)) {
        const rules::VatOperation operation {line[DBRN::taxable], line[DBRN::vat], date, operation_of(line)};
        rules::do_agg_dati_iva(operation, sums.data, 1, year);
        if (its_year == year)
            rules::add_to_vat_list(operation, listed);
    }
}

static Result sum_journal(Job& job, int year, const Period& period, SumsByParty& parties)
{
    auto heads = scan_between(DBPN::by_date(period.from), DBPN::by_date(period.to));
    for (const auto& head : heads) {
        // A stop returns success with the sums incomplete, so the caller has to ask job.stopped()
        // before it stores them.
        if (!job.step(std::to_string(head[DBPN::number])))
            return 0;
        if (head[DBPN::type] != DBPN::invoice && head[DBPN::type] != DBPN::intra_eu)
            continue;
        database::StoredEntry entry;
        if (const Result read = read_card(head[DBPN::number], entry); !read.ok())
            return read;
        count_invoice(entry, year, parties);
    }
    // A scan that fails ends the loop like one that is through; its result tells them apart.
    return heads.result();
}

static Result store_on_cards(Job& job, const SumsByParty& parties)
{
    job.phase(MGetString(DBCF::code), get_num_in_file(DBCF::code));
    auto cards = scan(DBCF::by_code());
    for (auto& card : cards) {
        if (!job.step(card[DBCF::CFCD]))
            return database::code::cancelled;
        const auto found = parties.find(card[DBCF::CFCD]);
        // A card without invoices in the period gets blank sums, or the amounts of an earlier
        // update would stay on it.
        const PartySums sums = found == parties.end() ? PartySums() : found->second;
        // Copied before the amounts are assigned, so that cards left as they were aren't written
        // again.
        const Record<DBCF::Stored> before = card;
        card[DBCF::vat_block[0]].assign(sums.data);
        for (std::size_t part = 0; part < sums.list.size(); ++part)
            card[DBCF::vat_list[part]].assign(sums.list[part]);
        if (const Result stored = before == card ? Result() : store_record(card); !stored.ok())
            return stored;
    }
    return cards.result();
}

static Result store_sums(Job& job, int year, DayNumber last_day, const SumsByParty& parties)
{
    Transaction transaction;
    Result result = store_on_cards(job, parties);
    // Read again just before the three fields are set, as the whole status record is written back.
    if (result.ok())
        result = ZRTUpdate_Local_Systatus(zrt_udp.status);
    if (!result.ok())
        return result;
    company_status()
        .set(SYST::vat_lists_year, year)
        .set(SYST::vat_lists_analysed, last_day)
        .set(SYST::vat_lists_updated, today());
    result = ZRTWrite_Systatus(zrt_udp.status);
    return result.ok() ? transaction.commit() : result;
}

// The closing of a fiscal year takes its entries out: without them every sum would be zero. The days alone
// don't tell a firm's very first year from one that follows a closed one, so a part of it counts as whole.
static bool has_left_the_archive(int year)
{
    // While the previous year is open, a year has left if its last day is before UTIP. Otherwise
    // its first day decides: with UTFP at 30/6/2007, 2007 counts as gone and 2008 doesn't.
    const auto company = company_record();
    if (company_status()[SYST::previous_year_open])
        return Kt2ToDate(year, 12, 31) < company[TBUT::UTIP];
    return Kt2ToDate(year, 1, 1) <= company[TBUT::UTFP];
}

Result aggiorna_dati_elenco_cf(int year, const Range<DayNumber>& period)
{
    if (period.to == 0 || period.is_reversed())
        return refusal::wrong_period;
    if (has_left_the_archive(year)) {
        say_outcome(formatted(MGetString(text_id::ELcp), year, zrt_udp.archive_name, year));
        return database::code::cancelled;
    }
    Job job(id("AECF"), MGetString(text_id::ELMS), get_num_in_file(DBPN::code));
    if (!job)
        return database::code::cancelled;
    SumsByParty parties;
    Result result = database::watched([&] { return sum_journal(job, year, period, parties).code; });
    if (result.ok())
        result
            = job.stopped() ? Result(database::code::cancelled) : store_sums(job, year, period.to, parties);
    // Needed after a failure too: store_sums sets the new year and days in the copy in memory
    // before they are written and committed.
    ignore(ZRTUpdate_Local_Systatus(zrt_udp.status), "it is read again before anything rests on it");
    if (result.ok())
        job.finish(formatted(MGetString(text_id::ELOK), year, static_cast<int>(parties.size())));
    else if (job.stopped())
        job.finish(MGetString(text_id::PNNU));
    return result;
}

}

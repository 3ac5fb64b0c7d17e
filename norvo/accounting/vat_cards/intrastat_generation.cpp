// Intrastat records of the loads and of the sales documents that are marked as within the Union.
#include "common/errors-accounting.h"
#include "common/errors.h"
#include "common/lists.h"
#include "common/vat-cards.h"
#include "database/card_header.h"
#include "database/records.h"
#include "database/transaction.h"
#include "layouts/GEDI.h"
#include "norvo/accounting/prints/statutory.h"
#include "norvo/accounting/vat_cards/intrastat.h"
#include "norvo/prints/job.h"
#include "norvo/prints/report.h"
#include "norvo/prints/selection.h"
#include "norvo/session/company_records.h"
#include "norvo/session/fresh_status.h"
#include "norvo/session/records.h"
#include "records/DBCF.h"
#include "records/DBDF.h"
#include "records/DBDI.h"
#include "records/DBMG.h"
#include "records/DBMV.h"
#include "records/DBRI.h"
#include "records/DBRM.h"
#include "records/TBCM.h"
#include "records/TBTC.h"
#include "rules/document_kind.h"
#include "rules/exchange.h"
#include "rules/money.h"

#include <set>
#include <tuple>

namespace norvo {

namespace {

namespace page = layouts::GEDI;
using Intrastat = Record<DBDI::Stored>;

// What a movement and a document have alike.
struct Shipment {
    DayNumber date;
    std::string party;
    std::string causal;
    std::string delivery_terms;
    int transport_mode;
};

bool is_of_sales(const GEIN::Options& wanted)
{
    return wanted.section == GEIN::Section::sales;
}

int section_of(const GEIN::Options& wanted)
{
    return is_of_sales(wanted) ? DBDI::sales : DBDI::purchases;
}

const auto& last_date_of(const GEIN::Options& wanted)
{
    return is_of_sales(wanted) ? SYST::intrastat_sales_to : SYST::intrastat_purchases_to;
}

std::int32_t check_period_is_new(const GEIN::Options& wanted)
{
    if (const Result read = ZRTUpdate_Local_Systatus(zrt_udp.status); !read.ok())
        return read.code;
    const DayNumber last = company_status()[last_date_of(wanted)];
    if (last == 0 || wanted.dates.from > last)
        return 0;
    return is_of_sales(wanted) ? refusal::sales_processed : refusal::purchases_processed;
}

Intrastat head_of(int section, const Shipment& shipment)
{
    const CalendarDate day = calendar_date(shipment.date);
    const auto party = find_record(DBCF::by_code(shipment.party));
    Intrastat record;
    return record.set(DBDI::section, section)
        .set(DBDI::generated, today())
        .set(DBDI::date, shipment.date)
        .set(DBDI::month, day.month)
        .set(DBDI::quarter, quarter_of_month(day.month))
        .set(DBDI::year, day.year)
        .set(DBDI::party, party[DBCF::CFCD])
        .set(DBDI::country, party[DBCF::CFCI])
        .set(section == DBDI::sales ? DBDI::destination : DBDI::provenance, party[DBCF::CFCI])
        .set(DBDI::vat_number, party[DBCF::CFPI])
        .set(DBDI::nature, find_record(TBCM::by_code(shipment.causal))[TBCM::CMnt])
        .set(DBDI::delivery_terms, find_record(TBTC::by_code(shipment.delivery_terms))[TBTC::TCin])
        .set(DBDI::transport_mode, shipment.transport_mode);
}

Intrastat with_goods(
    Intrastat record, const std::string& code, const rules::Dec& quantity, const rules::LireEuro& value)
{
    const auto article = find_record(DBMG::by_code(code));
    const rules::Dec weight = article[DBMG::weight];
    const std::string own_province = company_record()[TBUT::UTpr];
    record.set(DBDI::article, code)
        .set(DBDI::customs_code, article[DBMG::customs_code])
        .set(DBDI::mass, weight.times(quantity, weight.decimals()))
        .set(DBDI::value, value)
        .set(DBDI::statistical_value, record[DBDI::value]);
    if (record[DBDI::section] == DBDI::purchases)
        return record.set(DBDI::origin, article[DBMG::origin_country])
            .set(DBDI::destination_province, own_province);
    return record.set(DBDI::origin_province,
        article.blank(DBMG::origin_province) ? own_province : article[DBMG::origin_province]);
}

rules::Exchange exchange_of(RecordView<DBDF::Stored> document)
{
    if (!rules::is_foreign(document[DBDF::currency]))
        return {};
    return {{document[DBDF::lire_rate], document[DBDF::exchange_rate]}};
}

// The invoice of delivery notes repeats goods that those have declared.
bool declares_goods(RecordView<DBDF::Stored> document)
{
    using enum rules::DocumentKind;
    const auto kind = rules::DocumentKind(document[DBDF::kind]);
    const bool is_of_notes = document[DBDF::moved_elsewhere] && !document[DBDF::from_receipt];
    return document[DBDF::confirmed] && document[DBDF::intra_eu]
        && (kind == delivery_note || (kind == invoice && !is_of_notes));
}

auto source_of(RecordView<DBDI::Stored> record)
{
    return std::tuple(record[DBDI::document], record[DBDI::document_row], record[DBDI::movement],
        record[DBDI::movement_row]);
}

using Moment = std::pair<DayNumber, std::uint32_t>;

Moment moment_of(ConstBytes card, const database::card_header::Stamp& stamp)
{
    const RecordView<database::CardHeader> header(card);
    return {header[stamp.day], header[stamp.time]};
}

// What was entered after the run of its period belongs to this one, as far back as the fiscal year goes, or
// the year of that run.
Period period_of(const GEIN::Options& wanted)
{
    const DayNumber last = company_status()[last_date_of(wanted)];
    if (last == 0)
        return {wanted.dates.from, wanted.dates.to};
    const DayNumber year
        = std::min(rules::settings().year().start, Kt2ToDate(calendar_date(last).year, 1, 1));
    return {std::min(wanted.dates.from, year), wanted.dates.to};
}

class Generation {
public:
    Generation(const GEIN::Options& wanted, Code archive);
    // Of an earlier period a card counts only when it has changed since the last run: the records of the
    // others were made then, and may have been deleted on purpose.
    bool is_due(DayNumber date, ConstBytes card) const
    {
        return date >= wanted.dates.from || moment_of(card, database::card_header::modified) >= last_run;
    }
    void take(Intrastat record);
    Result finish();

    decltype(Report(page::layout)) report;

private:
    Result write(Intrastat& record);

    const GEIN::Options& wanted;
    const decltype(page::RGAI) line = is_of_sales(wanted) ? page::RGCI : page::RGAI;
    const decltype(page::TGAI) total = is_of_sales(wanted) ? page::TGCI : page::TGAI;
    std::set<decltype(source_of(Intrastat()))> stored_before;
    std::vector<Intrastat> late;  // written with the end of the run: one that breaks off hasn't met them
    Moment last_run;
    int written = 0;
};

Generation::Generation(const GEIN::Options& wanted, Code archive)
    : report(page::layout, {.steps = get_num_in_file(archive)})
    , wanted(wanted)
{
    if (!report)
        return;
    report.use_header(is_of_sales(wanted) ? page::HGCI : page::HGAI);
    report.set_title(MGetString(is_of_sales(wanted) ? text_id::DICE : text_id::DIAQ));
    report.set_selection(Selection().add("Operazioni", wanted.dates).add("Di prova", !wanted.writes));
    const DayNumber last = company_status()[last_date_of(wanted)];
    const Period period = period_of(wanted);
    auto records = scan_between(DBDI::by_date(period.from), DBDI::by_date(period.to));
    for (const auto& record : records) {
        stored_before.insert(source_of(record));
        const bool was_made = record[DBDI::document] != 0 || record[DBDI::movement] != 0;
        if (was_made && record[DBDI::section] == section_of(wanted) && record[DBDI::date] <= last)
            last_run = std::max(last_run, moment_of(record.bytes(), database::card_header::created));
    }
    report.fail(records.result());
}

void Generation::take(Intrastat record)
{
    const bool is_stored = stored_before.contains(source_of(record));
    if ((is_stored && record[DBDI::date] < wanted.dates.from)
        || !report.print(report.band(line).fill(record)))
        return;
    report.band(total).add_up(report.band(line), page::DIMN, page::DIVF);
    if (wanted.writes && !is_stored && record[DBDI::date] < wanted.dates.from)
        late.push_back(std::move(record));
    else if (wanted.writes && !is_stored)
        report.fail(write(record));
}

Result Generation::write(Intrastat& record)
{
    const Result result = add_card(record);
    written += result.ok();
    return result;
}

// A period without any operation is done too.
Result Generation::finish()
{
    const bool is_empty = !report.has_printed() && !report.stopped();
    if (report.has_printed())
        report.print(total);
    if (!(report.finish() || is_empty) || !wanted.writes)
        return 0;
    if (const Result read = ZRTUpdate_Local_Systatus(zrt_udp.status); !read.ok())
        return read;
    company_status().set(last_date_of(wanted), wanted.dates.to);
    Transaction transaction;
    Result kept;
    for (Intrastat& record : late)
        if (kept.ok())
            kept = write(record);
    if (kept.ok())
        kept = ZRTWrite_Systatus(zrt_udp.status);
    if (kept.ok())
        kept = transaction.commit();
    if (kept.ok() && !is_empty)
        say_outcome(MGetString(text_id::DIOK, {std::to_string(written)}));
    return kept;
}

}

static void take_movements(Generation& run, const GEIN::Options& wanted, int section, const auto& belongs)
{
    const Period period = period_of(wanted);
    auto movements = scan_between(DBMV::by_date(period.from), DBMV::by_date(period.to));
    for (const auto& movement : run.report.walk(movements)) {
        if (!run.is_due(movement[DBMV::date], movement.bytes()) || !movement[DBMV::intra_eu]
            || !belongs(movement))
            continue;
        const Intrastat head = head_of(section,
            {movement[DBMV::date], movement[DBMV::party], movement[DBMV::causal],
                movement[DBMV::delivery_terms], movement[DBMV::transport_mode]});
        auto rows = scan(DBRM::by_head(movement.id));
        for (const auto& row : rows) {
            const rules::Dec pieces = row[DBRM::fiscal_quantity];
            run.take(with_goods(head, row[DBRM::article], pieces, amount_of(pieces, row[DBRM::fiscal_value]))
                         .set(DBDI::movement, movement.id)
                         .set(DBDI::movement_row, row[DBRM::row]));
        }
        run.report.fail(rows.result());
    }
}

// What goes back to a supplier leaves the country like a sale. A document declares its own goods.
static bool is_returned_to_supplier(RecordView<DBMV::Stored> movement)
{
    return movement[DBMV::kind] == DBMV::unload && !movement[DBMV::automatic]
        && find_record(TBCM::by_code(movement[DBMV::causal]))[TBCM::CMTP] == lcmt::supplier_return;
}

Result genera_AcquistoDI_from_MV(const GEIN::Options& wanted)
{
    if (const std::int32_t refusal = check_period_is_new(wanted))
        return refusal;
    Generation run(wanted, DBMV::code);
    if (!run.report)
        return 0;
    take_movements(run, wanted, DBDI::purchases,
        [](RecordView<DBMV::Stored> movement) { return movement[DBMV::kind] == DBMV::load; });
    return run.finish();
}

Result genera_CessioneDI_from_DF(const GEIN::Options& wanted)
{
    if (const std::int32_t refusal = check_period_is_new(wanted))
        return refusal;
    Generation run(wanted, DBDF::code);
    if (!run.report)
        return 0;
    take_movements(run, wanted, DBDI::sales, is_returned_to_supplier);
    const Period period = period_of(wanted);
    auto documents = scan_between(DBDF::by_date(period.from), DBDF::by_date(period.to));
    for (const auto& document : run.report.walk(documents)) {
        if (!run.is_due(document[DBDF::date], document.bytes()) || !declares_goods(document))
            continue;
        const Intrastat head = head_of(DBDI::sales,
            {document[DBDF::date], document[DBDF::party], document[DBDF::causal],
                document[DBDF::delivery_terms], document[DBDF::transport_mode]});
        const rules::Exchange exchange = exchange_of(document);
        auto rows = scan(DBRI::by_head(document.id));
        for (const auto& row : rows) {
            const rules::Dec pieces = row[DBRI::fiscal_quantity];
            if (!row[DBRI::article].starts_with('#'))
                run.take(with_goods(head, row[DBRI::article], pieces,
                    do_changeval(exchange, amount_of(pieces, row[DBRI::fiscal_value])))
                             .set(DBDI::document, document.id)
                             .set(DBDI::document_row, row[DBRI::row]));
        }
        run.report.fail(rows.result());
    }
    return run.finish();
}

// ---- The panel

void IntrastatPanel::propose_period()
{
    const DayNumber last = fresh_status()[last_date_of(options)];
    options.dates.from = last ? last + 1 : rules::settings().year().start;
}

void IntrastatPanel::rules()
{
    if (changed(options.section))
        propose_period();
}

Refusal IntrastatPanel::check()
{
    if (options.dates.to == 0 || options.dates.is_reversed())
        return {refusal::wrong_period, options.dates.to};
    return {check_period_is_new(options), options.dates.from};
}

Result IntrastatPanel::run(const Options& wanted)
{
    const Result result
        = is_of_sales(wanted) ? genera_CessioneDI_from_DF(wanted) : genera_AcquistoDI_from_MV(wanted);
    if (wanted.writes)
        propose_period();
    return result;
}

}

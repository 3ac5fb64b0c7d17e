// Intrastat records of the loads and of the sales documents that are marked as within the Union.
#include "common/errors-accounting.h"
#include "common/errors.h"
#include "common/lists.h"
#include "common/vat-cards.h"
#include "database/records.h"
#include "database/transaction.h"
#include "layouts/GEDI.h"
#include "norvo/accounting/prints/statutory.h"
#include "norvo/accounting/vat_cards/intrastat.h"
#include "norvo/prints/job.h"
#include "norvo/prints/report.h"
#include "norvo/prints/selection.h"
#include "norvo/session/alerts.h"
#include "norvo/session/company_records.h"
#include "norvo/session/first_lines.h"
#include "norvo/session/fresh_status.h"
#include "norvo/session/records.h"
#include "norvo/trade/stock_tables.h"
#include "norvo/trade/year_question.h"
#include "records/DBCF.h"
#include "records/DBDI.h"
#include "records/DBMG.h"
#include "records/DBRI.h"
#include "records/DBRM.h"
#include "records/TBCM.h"
#include "records/TBTC.h"
#include "rules/declared_goods.h"
#include "rules/evasion.h"
#include "rules/exchange_rates.h"
#include "rules/money.h"
#include "rules/shipping.h"

#include <functional>
#include <vector>

namespace norvo {

namespace {

namespace page = layouts::GEDI;
using Intrastat = Record<DBDI::Stored>;

// What a movement and a document have alike.
struct Shipment {
    // Callers fill this by position, so the order of the fields mustn't change: three of them are
    // strings next to one another, and a swap would compile unnoticed.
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

const auto& last_date_of(const GEIN::Options& wanted)
{
    return is_of_sales(wanted) ? SYST::intrastat_sales_to : SYST::intrastat_purchases_to;
}

// Gives 0 when the period may be run, otherwise the code of the refusal or of the failed read.
// With 31 March as the last day done, a period from 1 April passes and one from 31 March is
// refused. A last day of 0 means that no run is recorded yet, and any period passes.
std::int32_t check_period_is_new(const GEIN::Options& wanted)
{
    if (const Result read = ZRTUpdate_Local_Systatus(zrt_udp.status); !read.ok())
        return read.code;
    const DayNumber last = company_status()[last_date_of(wanted)];
    if (last == 0 || wanted.dates.from > last)
        return 0;
    return is_of_sales(wanted) ? refusal::sales_processed : refusal::purchases_processed;
}

// Fills what all rows of a shipment share. It is made once for a source, and with_goods completes
// a copy of it for each row.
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
    const rules::Dec weight = rules::weight_of_piece(article);
    // The mass keeps the decimals of the weight: 0.125 for a piece and 3 pieces make 0.375. The
    // value must be set before the statistical value, which is read back from the record; C++17
    // evaluates the chain from left to right.
    record.set(DBDI::article, code)
        .set(DBDI::customs_code, article[DBMG::customs_code])
        .set(DBDI::mass, weight.times(quantity, weight.decimals()))
        .set(DBDI::value, value)
        .set(DBDI::statistical_value, record[DBDI::value]);
    if (record[DBDI::section] == DBDI::purchases)
        return record.set(DBDI::origin, article[DBMG::origin_country])
            .set(DBDI::destination_province, company_record()[TBUT::UTpr]);
    return record.set(DBDI::origin_province, province_of_origin(article));
}

rules::ExchangeRates exchange_of(RecordView<DBDF::Stored> document)
{
    if (!rules::is_foreign(document[DBDF::currency]))
        return {};
    return {{document[DBDF::lire_rate], document[DBDF::exchange_rate]}};
}

// Most documents and movements are at home, and their causals needn't be read.
int sign_of_goods(RecordView<DBDF::Stored> document)
{
    // Gives 0 for goods that aren't declared and a negative sign for goods that come back, which
    // records_of_document turns into negative figures.
    return document[DBDF::intra_eu]
        ? rules::sign_of_declared_goods(document, MVReadCau(document[DBDF::causal]))
        : 0;
}

int section_of_goods(RecordView<DBMV::Stored> movement)
{
    return movement[DBMV::intra_eu]
        ? rules::section_of_declared_goods(movement, MVReadCau(movement[DBMV::causal]))
        : 0;
}

// Passed as a function because the records are made twice: once to print them, and again in write
// from the source as it then stands.
template <class Head> using RecordsOf = std::function<std::vector<Intrastat>(const Filed<Head>&)>;

// The movements or the documents of one run. What was entered after the run of its period belongs to this
// one, however old it is: a closed year has none left.
class Generation {
public:
    Generation(const GEIN::Options& wanted, Code archive);
    // The rows of `source` that aren't declared yet. Those of an earlier period count only where its goods
    // have changed since: the records of the others were made then, and may have been deleted on purpose.
    template <class Head>
    void take(const Filed<Head>& source, const TypedField<Head, holds::Date>& date,
        const Bit<Head>& undeclared, const RecordsOf<Head>& records_of);
    Result finish();

    // Has to come before refused, whose initializer looks at the report: members are initialized
    // in the order they are declared in. For the same reason wanted comes before line and total.
    decltype(Report(page::layout)) report;
    const std::int32_t refused;  // a colleague may have done the period while the print window was open

private:
    bool print(const Intrastat& record);
    template <class Head>
    Result write(const Filed<Head>& source, const Bit<Head>& undeclared, const std::vector<Intrastat>& all,
        const RecordsOf<Head>& records_of);

    const GEIN::Options& wanted;
    const decltype(page::RGAI) line = is_of_sales(wanted) ? page::RGCI : page::RGAI;
    const decltype(page::TGAI) total = is_of_sales(wanted) ? page::TGCI : page::TGAI;
    // Initialized after refused, so it reads the status that check_period_is_new has just brought
    // up to date.
    const bool is_first;  // what is dated before it was declared elsewhere
    int written = 0;
    std::vector<std::string> without_value;
    std::vector<std::string> without_code;
    std::vector<std::string> without_mass;
};

Generation::Generation(const GEIN::Options& wanted, Code archive)
    : report(page::layout, {.steps = get_num_in_file(archive)})
    , refused(report ? check_period_is_new(wanted) : 0)
    , wanted(wanted)
    , is_first(company_status()[last_date_of(wanted)] == 0)
{
    if (!report || refused)
        return;
    report.use_header(is_of_sales(wanted) ? page::HGCI : page::HGAI);
    report.set_title(MGetString(is_of_sales(wanted) ? text_id::DICE : text_id::DIAQ));
    report.set_selection(Selection().add("Operazioni", wanted.dates).add("Di prova", !wanted.writes));
}

// The key finds all records of the document or movement; the row numbers then tell which goods
// each one stands for.
bool has_record_of(const Intrastat& made)
{
    for (const auto& record : scan(DBDI::by_source(made[DBDI::document], made[DBDI::movement])))
        if (record[DBDI::document_row] == made[DBDI::document_row]
            && record[DBDI::movement_row] == made[DBDI::movement_row])
            return true;
    return false;
}

// False when the report takes no more lines, which ends the work on this source before anything of
// it is stored. Goods without value, customs code or mass are printed all the same, and gathered
// for the message of finish.
bool Generation::print(const Intrastat& record)
{
    if (!report.print(report.band(line).fill(record)))
        return false;
    report.band(total).add_up(report.band(line), page::DIMN, page::DIVF);
    const auto named = [&] {
        return joined_words({day_in_words(record[DBDI::date]), record[DBDI::article],
                                find_record(DBCF::by_code(record[DBDI::party]))[DBCF::CFDE]},
            ", ");
    };
    if (in_account_currency(record[DBDI::value]).sign() == 0)
        without_value.push_back(named());
    if (record.blank(DBDI::customs_code))
        without_code.push_back(named());
    if (record.blank(DBDI::mass) && find_record(DBMG::by_code(record[DBDI::article]))[DBMG::kept_in_stock])
        without_mass.push_back(named());
    return true;
}

template <class Head>
void Generation::take(const Filed<Head>& source, const TypedField<Head, holds::Date>& date,
    const Bit<Head>& undeclared, const RecordsOf<Head>& records_of)
{
    // Goods dated before the period come in only with the undeclared mark. With a period from 1
    // April, a load of 20 March is late.
    const bool is_late = source[date] < wanted.dates.from;
    if (is_late && !source[undeclared])
        return;
    std::vector<Intrastat> all;
    // In a first run late goods give no records, yet where records are stored they go on to write
    // with an empty list, which clears their mark.
    if (!is_late || !is_first)
        all = records_of(source);
    // Late rows that already have a record aren't printed again, while those of the period are, so
    // a run repeated after a stop shows it whole.
    for (const Intrastat& record : all)
        if (!(is_late && has_record_of(record)) && !print(record))
            return;
    if (wanted.writes)
        report.fail(write(source, undeclared, all, records_of));
}

// What a colleague has changed since it was printed is left to the next run.
template <class Head>
Result Generation::write(const Filed<Head>& source, const Bit<Head>& undeclared,
    const std::vector<Intrastat>& all, const RecordsOf<Head>& records_of)
{
    // One transaction for each source, so after a stop the finished ones are complete, records and
    // mark together.
    Transaction transaction;
    auto now = record_by_id<Head>(source.id);
    // Deleted in the meantime: there is nothing to declare, and that is no failure.
    if (!now)
        return now.missing() ? Result() : now.result;
    // The records are made again from the source just read and compared with the printed ones. An
    // empty list has nothing to differ from.
    const bool is_as_printed = all.empty() || records_of(now) == all;
    int made = 0;
    for (Intrastat record : all)
        if (is_as_printed && !has_record_of(record)) {
            if (const Result added = add_card(record); !added.ok())
                return added;
            ++made;
        }
    // The mark must end up as the opposite of is_as_printed, and is written only where it isn't so
    // already. A source that has changed gets or keeps it, and so the next run takes it although
    // its date is then in the past.
    if (now[undeclared] == is_as_printed)
        if (const Result marked = store_record(now.set(undeclared, !is_as_printed), now.id); !marked.ok())
            return marked;
    const Result kept = transaction.commit();
    written += kept.ok() ? made : 0;
    return kept;
}

// A period without any operation is done too.
Result Generation::finish()
{
    const bool is_empty = !report.has_printed() && !report.stopped();
    if (report.has_printed())
        report.print(total);
    // finish stands first so that it is called in any case. When the report didn't end well the
    // last date isn't moved.
    if (!(report.finish() || is_empty))
        return 0;
    const auto about = [](Code what, const std::vector<std::string>& goods) {
        return goods.empty() ? "" : MGetString(what, {first_lines(goods)});
    };
    const std::string lacks
        = joined_words({about(text_id::DIva, without_value), about(text_id::DInc, without_code),
                           about(text_id::DIpe, without_mass)},
            "\n\n");
    if (!wanted.writes) {
        if (!lacks.empty())
            say_outcome(lacks);
        return 0;
    }
    // Read again just before it is written, so that what others have changed in the status during
    // the print isn't overwritten.
    if (const Result read = ZRTUpdate_Local_Systatus(zrt_udp.status); !read.ok())
        return read;
    const auto& last = last_date_of(wanted);
    // The date never goes back: if 30 June is already recorded, a run up to 31 May leaves it
    // there.
    company_status().set(last, std::max<DayNumber>(company_status()[last], wanted.dates.to));
    const Result kept = ZRTWrite_Systatus(zrt_udp.status);
    if (kept.ok() && !is_empty)
        say_outcome(joined_words({MGetString(text_id::DIOK, {std::to_string(written)}), lacks}, "\n\n"));
    return kept;
}

}

static std::vector<Intrastat> records_of_movement(const Filed<DBMV::Stored>& movement, int section)
{
    const Intrastat head = head_of(section,
        {movement[DBMV::date], movement[DBMV::party], movement[DBMV::causal], movement[DBMV::delivery_terms],
            movement[DBMV::transport_mode]});
    std::vector<Intrastat> records;
    for (const auto& row : scan(DBRM::by_head(movement.id)))
        records.push_back(with_goods(head, row[DBRM::article], row[DBRM::fiscal_quantity],
            row[DBRM::quantity].at(row[DBRM::unit_value]))
                              .set(DBDI::movement, movement.id)
                              .set(DBDI::movement_row, row[DBRM::row]));
    return records;
}

static void take_movements(Generation& run, const GEIN::Options& wanted, int section)
{
    // Read from the very first movement, not from the start of the period: take has to see older
    // ones that still carry the mark.
    auto movements = scan_between(DBMV::by_date(), DBMV::by_date(wanted.dates.to));
    for (const auto& movement : run.report.walk(movements))
        if (section_of_goods(movement) == section)
            run.take<DBMV::Stored>(movement, DBMV::date, DBMV::undeclared,
                [&](const auto& source) { return records_of_movement(source, section); });
}

Result genera_AcquistoDI_from_MV(const GEIN::Options& wanted)
{
    Generation run(wanted, DBMV::code);
    if (!run.report || run.refused)
        return run.refused;
    take_movements(run, wanted, DBDI::purchases);
    return run.finish();
}

static std::vector<Intrastat> records_of_document(const Filed<DBDF::Stored>& document)
{
    const Intrastat head = head_of(DBDI::sales,
        {document[DBDF::date], document[DBDF::party], document[DBDF::causal], document[DBDF::delivery_terms],
            document[DBDF::transport_mode]});
    const rules::ExchangeRates exchange = exchange_of(document);
    // Goods that come back count as negative: 3 pieces at 50 become -3 pieces and a value of -150,
    // and the mass follows the pieces.
    const bool comes_back = sign_of_goods(document) < 0;
    std::vector<Intrastat> records;
    for (const auto& row : scan(DBRI::by_head(document.id))) {
        const rules::Dec pieces = row[DBRI::fiscal_quantity];
        const rules::LireEuro value = do_changeval(exchange, row[DBRI::quantity].at(row[DBRI::net_price]));
        if (!rules::is_description(row[DBRI::article]))
            records.push_back(with_goods(
                head, row[DBRI::article], comes_back ? -pieces : pieces, comes_back ? -value : value)
                                  .set(DBDI::document, document.id)
                                  .set(DBDI::document_row, row[DBRI::row]));
    }
    return records;
}

Result genera_CessioneDI_from_DF(const GEIN::Options& wanted)
{
    Generation run(wanted, DBDF::code);
    if (!run.report || run.refused)
        return run.refused;
    // Sales can be in movements too. They share the run with the documents, so there is one total
    // and one advance of the last date.
    take_movements(run, wanted, DBDI::sales);
    auto documents = scan_between(DBDF::by_date(), DBDF::by_date(wanted.dates.to));
    for (const auto& document : run.report.walk(documents))
        if (sign_of_goods(document) != 0)
            run.take<DBDF::Stored>(document, DBDF::date, DBDF::undeclared, records_of_document);
    return run.finish();
}

// ---- Goods that are about to be deleted

// The records of what was corrected have followed it: only new rows lack theirs.
static bool lacks_any(const std::vector<Intrastat>& records)
{
    return !std::ranges::all_of(records, has_record_of);
}

bool awaits_intrastat(const Filed<DBDF::Stored>& document)
{
    return company_status()[SYST::intrastat_sales_to] != 0 && document[DBDF::undeclared]
        && sign_of_goods(document) != 0 && lacks_any(records_of_document(document));
}

bool awaits_intrastat(const Filed<DBMV::Stored>& movement)
{
    const int section = section_of_goods(movement);
    // For section 0 this picks the field of the sales, but the test of the section comes first
    // below and the value isn't read.
    const auto& last = section == DBDI::purchases ? SYST::intrastat_purchases_to : SYST::intrastat_sales_to;
    return section != 0 && movement[DBMV::undeclared] && company_status()[last] != 0
        && lacks_any(records_of_movement(movement, section));
}

bool may_stay_undeclared(const std::vector<std::string>& waiting)
{
    return waiting.empty() || agreed(MGetString(text_id::DIfu, {first_lines(waiting)}), "&Elimina");
}

// ---- The panel

// Whole months, up to the last one that is over.
void IntrastatPanel::propose_period()
{
    const DayNumber last = fresh_status()[last_date_of(options)];
    options.dates.from = last ? last + 1 : first_open_day();
    const CalendarDate tomorrow = calendar_date(today() + 1);
    // Asking about tomorrow lets the last day of a month count as over: on 30 April tomorrow is 1
    // May, which gives 30 April, while 29 April gives 31 March.
    const auto last_over = static_cast<DayNumber>(Kt2ToDate(tomorrow.year, tomorrow.month, 1) - 1);
    // Keeps the end from falling before the start: with a start of 1 April, on 10 April the last
    // month over ends on 31 March, and 30 April is proposed.
    options.dates.to = std::max(last_over, EndOfMonth(options.dates.from));
}

void IntrastatPanel::rules()
{
    // Sales and purchases each have their own last date.
    if (changed(options.section))
        propose_period();
}

Refusal IntrastatPanel::check()
{
    if (options.dates.to == 0)
        return {refusal::wrong_period, options.dates.to};
    return {check_period_is_new(options), options.dates.from};
}

Result IntrastatPanel::run(const Options& wanted)
{
    const Result result
        = is_of_sales(wanted) ? genera_CessioneDI_from_DF(wanted) : genera_AcquistoDI_from_MV(wanted);
    // A stored run may have moved the last date, so the panel offers the period that follows. A
    // trial keeps the dates, ready for the real run.
    if (wanted.writes)
        propose_period();
    return result;
}

}

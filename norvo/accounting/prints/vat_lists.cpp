/*
 * Prints the yearly VAT lists of customers or suppliers in two forms, and runs the update of the
 * amounts they show. VatListsPanel::run chooses the work; both lists then go the same way:
 * write_head refreshes the company status, each_candidate hands over the cards with their amounts
 * rounded, a rule decides which belong in the list, and TwoLines prints and totals them. The forms
 * differ in their layout, their order, the rule they ask and the amounts they read from the card.
 */
#include "norvo/accounting/prints/vat_lists.h"

#include "common/errors.h"
#include "common/year-books.h"
#include "layouts/ALLE.h"
#include "layouts/ELCF.h"
#include "norvo/accounting/prints/statutory.h"
#include "norvo/accounting/prints/vat_list_update.h"
#include "norvo/accounting/vat_cards/vat_declaration_print.h"
#include "norvo/prints/job.h"
#include "norvo/prints/selection.h"
#include "norvo/session/company_records.h"
#include "norvo/session/records.h"
#include "rules/settings.h"
#include "rules/vat_lists.h"

namespace norvo {

using Work = ALLE::Work;
using Party = Record<DBCF::Stored>;

// 0 means that the amounts have not been worked out yet; write_head and the panel's proposal both
// test for it.
static int listed_year()
{
    return company_status()[SYST::vat_lists_year];
}

// Has to run before a list uses listed_year(), as it reads the company status again.
static void write_head(BasicReport& report, const ALLE::Options& wanted)
{
    report.fail(refresh_company());
    report.set_title(wanted.work == Work::suppliers ? "Elenco IVA dei fornitori" : "Elenco IVA dei clienti");
    report.set_selection(Selection().add("Anno " + std::to_string(listed_year())).add(wanted.conditions));
    if (listed_year() == 0)
        report.say_when_empty(MGetString(text_id::ELNV));
}

// Each card's amounts are rounded before they are added up.
static void each_candidate(BasicReport& report, const KeyValue<DBCF::Stored>& key,
    const ALLE::Options& wanted, const std::function<void(const Party&)>& take)
{
    // Changes the record in hand, which is printed from but not stored. Without decimals, two
    // cards of 10.40 become 10 and 10 and the total 20, so the printed lines add up to the printed
    // total.
    const auto round = [&](auto figures, const auto& amounts) {
        for (const auto& amount : amounts)
            figures.set(amount,
                wanted.decimals ? figures[amount].widened(rules::settings().account_decimals())
                                : round_euro_valuneuro(figures[amount]));
    };
    auto parties = scan(key);
    for (auto& party : report.walk(parties)) {
        // The side is told by the first letter of the code, and whatever isn't suppliers is taken
        // as customers.
        if (!party[DBCF::CFCD].starts_with(wanted.work == Work::suppliers ? 'F' : 'C')
            || !wanted.conditions.pass(party))
            continue;
        round(party[DBCF::vat_block[0]], rules::vat_data_amounts);
        for (const auto& part : DBCF::vat_list)
            round(party[part], rules::vat_list_amounts);
        take(party);
    }
}

// The single columns are asked as well as the total, because amounts of opposite sign can cancel
// out in it: 100 taxable and -100 exempt still make a line worth printing.
static bool is_zero(RecordView<layouts::ELCF::Stored> line)
{
    using namespace layouts::ELCF;
    return line.blank(taxable) && line.blank(not_taxable) && line.blank(exempt) && line.blank(total);
}

// The total of this form is made of taxable, exempt and VAT, so not_taxable is asked for by
// itself. Documents without amounts are enough to keep a line.
static bool is_zero(RecordView<layouts::ALLE::Stored> line)
{
    using namespace layouts::ALLE;
    return line.blank(documents) && line.blank(not_taxable) && line.blank(total);
}

namespace {

// A card has a line for the year's own figures, and a second where it has others. So has the total.
template <class Of> class TwoLines {
public:
    struct Bands {
        BandName<Of> first, second, total;
    };
    using AddFigures = std::function<void(RecordRef<Of> line, std::size_t part)>;

    // The title field takes "Dell'anno" on the first line and second_title on the second. The text
    // is kept as a view, so it has to outlive the object, as a literal does.
    TwoLines(
        Report<Of>& report, Bands bands, TypedField<Of, std::string> title, std::string_view second_title)
        : report(report)
        , bands(bands)
        , title(title)
        , titles {"Dell'anno", second_title}
    {
    }

    // The figures of a part are added twice: to a blank record, which shows whether the second
    // line is needed, and to the running sums. So add must add to what the line holds and not
    // overwrite it.
    void print(const Party& party, const AddFigures& add)
    {
        report.keep_together(bands.first, bands.second);
        for (std::size_t part = 0; part < sums.size(); ++part) {
            Record<Of> figures;
            add(figures, part);
            // The first line is printed even when it is all zero, so that a card in the list is
            // never without one.
            if (part > 0 && is_zero(figures))
                continue;
            print_line(part == 0 ? bands.first : bands.second, figures, part, party);
            add(sums[part], part);
        }
    }
    void finish()
    {
        // Nothing printed, no total. Otherwise the first total line comes in any case, and the
        // second if its sums aren't zero; a total has no party, hence the empty record.
        for (std::size_t part = 0; part < sums.size() && report.has_printed(); ++part)
            if (part == 0 || !is_zero(sums[part]))
                print_line(bands.total, sums[part], part, {});
        report.finish();
    }

private:
    // The figures go into the band first, then the party's fields and the title over them.
    void print_line(BandName<Of> name, Record<Of> figures, std::size_t part, const Party& party)
    {
        auto line = report.band(name);
        line.copy(figures);
        report.print(line.fill(party).set(title, titles[part]));
    }

    Report<Of>& report;
    const Bands bands;
    const TypedField<Of, std::string> title;
    const std::array<std::string_view, 2> titles;
    std::array<Record<Of>, 2> sums;
};

}

// ---- The list from 2006 on

static void add_figures(RecordRef<layouts::ELCF::Stored> line, RecordView<rules::VatList> amounts)
{
    using namespace layouts::ELCF;
    // Goes by position: these columns must stay in the order of rules::vat_list_amounts, or
    // amounts land under the wrong heading. Each amount is added to the total too.
    const std::array columns = {taxable, vat, not_taxable, exempt, vat_not_shown, vat_included};
    for (std::size_t i = 0; i < columns.size(); ++i)
        line.add(columns[i], amounts[rules::vat_list_amounts[i]])
            .add(total, amounts[rules::vat_list_amounts[i]]);
}

void list_elenco_iva_cf(const ALLE::Options& wanted)
{
    using namespace layouts::ELCF;
    constexpr int first_year_by_tax_code = 2008;
    Report report(layout, {.steps = get_num_in_file(DBCF::code), .action = ALLE::Options::code});
    if (!report)
        return;
    write_head(report, wanted);
    TwoLines<Stored> lines(report, {ROCY, R2CY, FOCY}, of_year, "Variazioni");
    // Up to 2007 the list goes by VAT number, from 2008 by tax code. A listed year of 0 falls to
    // the VAT number.
    const auto key = listed_year() < first_year_by_tax_code ? DBCF::by_vat_number() : DBCF::by_tax_code();
    each_candidate(report, key, wanted, [&](const Party& party) {
        if (rules::cf_da_includere_in_nuovo_elenco(party, listed_year(), wanted.everybody))
            lines.print(
                party, [&](auto line, std::size_t part) { add_figures(line, party[DBCF::vat_list[part]]); });
    });
    lines.finish();
}

// ---- The list up to 2005

static void add_figures(
    RecordRef<layouts::ALLE::Stored> line, RecordView<rules::VatData> data, std::size_t part)
{
    using namespace layouts::ALLE;
    namespace kept = DBCF::VatData;
    // Part 0 takes the year's own amounts, part 1 the other ones, both from the same block of the
    // card.
    const auto of_part = [&](const auto& own, const auto& other) { return data[part == 0 ? own : other]; };
    // The total is set and not added, from the columns as they stand after this card. So it comes
    // out right on a blank line and on the running sums alike: 100 taxable, 50 exempt and 22 VAT
    // make 172.
    line.add(taxable, of_part(kept::taxable, kept::other_taxable))
        .add(exempt, of_part(kept::exempt, kept::other_exempt))
        .add(not_taxable, of_part(kept::not_taxable, kept::other_not_taxable))
        .add(vat, of_part(kept::vat, kept::other_vat))
        .set(total, line[taxable] + line[exempt] + line[vat])
        .set(documents, line[documents] + of_part(kept::documents, kept::other_documents));
}

void list_alle(const ALLE::Options& wanted)
{
    using namespace layouts::ALLE;
    Report report(layout, {.steps = get_num_in_file(DBCF::code)});
    if (!report)
        return;
    write_head(report, wanted);
    TwoLines<Stored> lines(report, {ROAL, R2AL, FOAL}, of_year, "Altri anni");
    // By name, and with a rule of its own that asks nothing about the year.
    each_candidate(report, DBCF::by_name(), wanted, [&](const Party& party) {
        if (rules::cf_da_includere_in_elenco(party))
            lines.print(party,
                [&](auto line, std::size_t part) { add_figures(line, party[DBCF::vat_block[0]], part); });
    });
    lines.finish();
}

// ---- The panel

// Its format isn't known, and an empty file could be taken for a good one.
static void genera_file_elenco_cf()
{
    say_outcome(MGetString(text_id::ELNO));
}

void VatListsPanel::start()
{
    ignore(ZRTUpdate_Local_Systatus(zrt_udp.status), "the copy serves for a proposal");
    options.listed_year = listed_year();
    const int next = listed_year() + 1;  // until it is over its figures would empty the lists
    // With 2006 listed, 2007 is proposed from 2008 on; during 2007 it is 2006 again. Before the
    // first update it is the current VAT year.
    options.year = listed_year() == 0        ? company_status()[SYST::vat_year]
        : next < calendar_date(today()).year ? next
                                             : listed_year();
    // Runs on into the next year to take in invoices registered late. Those that are also dated in
    // the next year are dropped by the update.
    options.period = {Kt2ToDate(options.year, 1, 1), Kt2ToDate(options.year + 1, 4, 29)};
}

void VatListsPanel::rules()
{
    // A year chosen by hand gets its own twelve months, not the longer period proposed at the
    // start.
    if (changed(options.year))
        options.period = {Kt2ToDate(options.year, 1, 1), Kt2ToDate(options.year, 12, 31)};
    const bool prints = options.work == Work::customers || options.work == Work::suppliers;
    enable({options.year, options.period}, options.work == Work::update);
    enable({options.decimals, options.old_form}, prints);
    enable(options.everybody, prints && !options.old_form);
}

Refusal VatListsPanel::check()
{
    // Just a missing end is caught here; a reversed period is refused by the update itself.
    if (options.work == Work::update && options.period.to == 0)
        return {refusal::wrong_period, options.period.to};
    return {};
}

Result VatListsPanel::run(const Options& wanted)
{
    Result result;
    if (wanted.work == Work::update)
        result = aggiorna_dati_elenco_cf(wanted.year, wanted.period);
    else if (wanted.work == Work::file)
        genera_file_elenco_cf();
    else if (wanted.old_form)
        list_alle(wanted);
    else
        list_elenco_iva_cf(wanted);
    // An update changes the listed year, and a list may have read it again, so the panel shows it
    // anew.
    options.listed_year = listed_year();
    return result;
}

}

// Journal entries. Each stored row names two accounts, which are two lines here; a line brings along what it
// pays of an open item, the deferred VAT that falls due by it, and its cost centres.
#include "common/lists.h"
#include "database/entry_facts.h"
#include "kt4/base/format.h"
#include "kt4/base/text.h"
#include "norvo/accounting/centres/centre_movement.h"
#include "norvo/accounting/prints/due_list.h"
#include "norvo/exchange/books/shared_rows.h"
#include "norvo/exchange/books/tables.h"
#include "norvo/exchange/books/trade_columns.h"
#include "norvo/session/company_records.h"
#include "records/DBFD.h"
#include "records/DBRD.h"
#include "records/DBRP.h"
#include "records/TBCC.h"
#include "rules/account_code.h"

#include <algorithm>

namespace norvo::books {

using database::StoredEntry;
using rules::Dec;

// ---- The entry

static bool is_intra_eu(const auto& entry)
{
    return entry[DBPN::type] == DBPN::intra_eu;
}

static void state_flags(JsonRow& out, const auto& entry)
{
    constexpr int of_entry = 4;
    out.dump_field_bin(of_entry + is_intra_eu(entry));
}

static bool is_in_currency(const Exported<StoredEntry>& entry)
{
    return is_intra_eu(entry) && !entry->head.blank(DBPN::currency);
}

// By the first row that has both amounts: of a sale the customer's own has none in his currency.
static void exchange_rate(JsonRow& out, const Exported<StoredEntry>& entry)
{
    constexpr int decimals = 4;
    const auto row = std::ranges::find_if(entry->rows,
        [](const auto& row) { return !row.blank(DBRN::taxable) && !row.blank(DBRN::taxable_in_currency); });
    if (!is_in_currency(entry) || row == entry->rows.end())
        out.dump_field_bin(1);
    else
        out.dump_field_fixed(
            (*row)[DBRN::taxable_in_currency].over((*row)[DBRN::taxable], decimals).absolute());
}

inline constexpr std::array<ExportColumn<StoredEntry>, 34> entries {{
    {"@numrec", count},
    {"NumeroInterno", DBPN::number},
    {"DataRegistrazione", DBPN::date},
    {"ProtocolloIVA", DBPN::protocol},
    {"code_RegistroIVA", DBPN::vat_register},
    {"AnnoIVA",
        [](JsonRow& out, const auto& entry) { out.dump_field_bin(calendar_date(entry[DBPN::date]).year); }},
    {"code_CausaleContabile", DBPN::reason},
    {"val_TipoPrimaNota", constant<0>},
    {"NumeroDocumento", DBPN::document},
    {"DataDocumento", DBPN::document_date},
    {"DataCompetenzaIVA",
        [](JsonRow& out, const auto& entry) {
            out.dump_field_date(database::vat_date_of(entry.source.head));
        }},
    {"code_CondizionePagamento", DBPN::terms},
    {"code_ClienteFornitore",
        [](JsonRow& out, const auto& entry) {
            out.dump_field_string(from_utf8(database::party_of(entry.source)));
        }},
    {"code_FornitoreEstero", DBPN::foreign_supplier},
    {"FlagsStato", state_flags},
    {"code_CausaleIncasso", DBPN::collection_reason},
    {"code_Agente", DBPN::agent},
    {"TotaleImponibile", DBPN::taxable},
    {"TotaleImponibileVC", DBPN::taxable},
    {"TotaleIVA", DBPN::vat},
    {"TotaleIVAVC", DBPN::vat},
    {"RifTracciabilita", DBPN::traceability},
    {"RifGestDoc", DBPN::filing_reference},
    {"code_VariazioneAnniPrec", DBPN::of_earlier_years},
    {"code_Valuta",
        [](JsonRow& out, const auto& entry) {
            out.dump_field_string(is_in_currency(entry) ? entry.characters(DBPN::currency) : "EUR");
        }},
    {"DataCambio", DBPN::date},
    {"CoefficienteCambio", exchange_rate},
    {"val_DocumentoEU", [](JsonRow& out, const auto& entry) { out.dump_field_bin(is_intra_eu(entry)); }},
    {"NumIntIVADifferita",
        [](JsonRow& out, const auto& entry) {
            out.dump_field_bin(database::defers_vat(entry[DBPN::vat_handling])
                    ? entry.run.find_once(DBFD::by_entry(entry[DBPN::number]))[DBFD::number]
                    : 0);
        }},
    {"CodiceCIG", empty},
    {"CodiceCUP", empty},
    {"code_Esercizio", fiscal_year<DBPN::previous_year>},
    {"code_Azienda", company},
    {"@notes", notes_of<&StoredEntry::head>},
}};

// ---- Its lines

namespace {

struct Side {
    TypedField<DBRN::Stored, std::string> account;
    TypedField<DBRN::Stored, Dec> amount;
    TypedField<DBRN::Stored, Dec> in_currency;
    std::string_view section;
};
constexpr Side debit {DBRN::debit_account, DBRN::debit, DBRN::debit_in_currency, "D"};
constexpr Side credit {DBRN::credit_account, DBRN::credit, DBRN::credit_in_currency, "A"};

struct Figures {
    Dec amount_in_currency;
    Dec amount;
    Dec taxable_in_currency;
    Dec taxable;
    Dec vat;

    void add(const Figures& more)
    {
        *this = {amount_in_currency + more.amount_in_currency, amount + more.amount,
            taxable_in_currency + more.taxable_in_currency, taxable + more.taxable, vat + more.vat};
    }
};

enum class ItemRole { none = 0, opens = 1, raises = 3, lowers = 4 };

}

struct ExportedLine {
    RecordView<DBPN::Stored> head;
    RecordView<DBRN::Stored> row;
    const Side* side;
    Figures figures;
    bool is_merged = false;  // of all rows that name the party
    ItemRole role = ItemRole::none;
    std::vector<Filed<DBRD::Stored>> freed_vat = {};
    std::int32_t kind_of_freed = 0;

    std::string_view account() const { return row.characters(side->account); }
    rules::AccountKind kind() const { return rules::account_kind(account()); }
    bool is_of_party() const { return database::is_party(account()); }
    // By how much the party's item grows: as his balance does, whatever the reason calls it. One entry can
    // set a credit note against an invoice.
    Dec owed() const
    {
        const bool grows = (side == &debit) == (kind() == rules::AccountKind::customer);
        return grows ? figures.amount : -figures.amount;
    }
};

template <Dec Figures::*in_currency, Dec Figures::*in_euro>
static void in_currency_if_any(JsonRow& out, const Exported<ExportedLine>& line)
{
    const Dec& amount = line->figures.*in_currency;
    out.dump_field_fixed(amount.sign() != 0 ? amount : line->figures.*in_euro);
}

template <Dec Figures::*member> static void figure(JsonRow& out, const Exported<ExportedLine>& line)
{
    out.dump_field_fixed(line->figures.*member);
}

template <bool of_party> static void account_of_line(JsonRow& out, const Exported<ExportedLine>& line)
{
    out.dump_field_string(line->is_of_party() == of_party ? line->account() : "");
}

inline constexpr std::array<ExportColumn<ExportedLine>, 20> entry_lines {{
    {"NumeroRiga", count},
    {"code_SchedaContabile", account_of_line<false>},
    {"code_ClienteFornitore", account_of_line<true>},
    {"Sezione", [](JsonRow& out, const auto& line) { out.dump_field_string(line->side->section); }},
    {"Importo", in_currency_if_any<&Figures::amount_in_currency, &Figures::amount>},
    {"ImportoVC", figure<&Figures::amount>},
    {"Imponibile", in_currency_if_any<&Figures::taxable_in_currency, &Figures::taxable>},
    {"ImponibileVC", figure<&Figures::taxable>},
    {"ImportoIVA", figure<&Figures::vat>},
    {"code_AliquotaIVA",
        [](JsonRow& out, const auto& line) {
            out.dump_field_string(line->is_merged ? "" : line->row.characters(DBRN::vat_code));
        }},
    {"Descrizione", of<&ExportedLine::row>(DBRN::description)},
    {"FlagsStato", state_flags},
    {"code_CPSchedaContabile", empty},
    {"code_CPClienteFornitore", empty},
    {"DataInizioCompetenza", DBPN::date},
    {"DataFineCompetenza", DBPN::date},
    {"TipoCodice",
        [](JsonRow& out, const auto& line) {
            enum { account = 1, customer, supplier };
            out.dump_field_bin(line->kind() == rules::AccountKind::customer ? customer
                    : line->kind() == rules::AccountKind::supplier          ? supplier
                                                                            : account);
        }},
    {"val_TipoMovPA",
        [](JsonRow& out, const auto& line) { out.dump_field_bin(static_cast<int>(line->role)); }},
    {"val_TipoIncassoIVA", value<&ExportedLine::kind_of_freed>},
    {"val_StatoPagamento", DBPN::paid},
}};

static bool buys_in_union(const RecordView<DBPN::Stored>& head)
{
    return head[DBPN::is_intra_eu] && !head[DBPN::sale];
}

static Figures figures_of(
    const RecordView<DBPN::Stored>& head, const RecordView<DBRN::Stored>& row, const Side& side)
{
    Figures figures {row[side.in_currency], row[side.amount], row[DBRN::taxable_in_currency],
        row[DBRN::taxable], row[DBRN::vat]};
    const bool is_vat_of_union = buys_in_union(head) && &side == &debit
        && row.characters(side.account) == fixed_codes().characters(TBXF::intra_eu_purchases_vat);
    if (is_vat_of_union || head[DBPN::split_payment])
        figures.amount_in_currency = figures.amount;
    if (head[DBPN::split_payment] && &side == (head[DBPN::sale] ? &debit : &credit))
        figures.taxable_in_currency = figures.amount;
    return figures;
}

// What a row adds to its party's only line.
static Figures merged_figures(
    const RecordView<DBPN::Stored>& head, const RecordView<DBRN::Stored>& row, const Side& side)
{
    const Dec amount = row[side.amount];
    if (buys_in_union(head))
        return {row[DBRN::debit_in_currency], amount, row[DBRN::taxable_in_currency], amount, row[DBRN::vat]};
    return {amount, amount, amount, amount, row[DBRN::vat]};
}

// In a purchase the credit comes first where the party stands in every row. There his lines are merged into
// one, which opens or pays his item.
static std::vector<ExportedLine> lines_of(const StoredEntry& entry)
{
    const auto& head = entry.head;
    const bool merges = database::has_party_in_every_line(head);
    const Side& of_party = head[DBPN::sale] ? debit : credit;
    const Side& other = head[DBPN::sale] ? credit : debit;
    const std::string_view party
        = merges && !entry.rows.empty() ? entry.rows.front().characters(of_party.account) : "";
    std::vector<ExportedLine> lines;
    std::optional<std::size_t> merged;
    for (const auto& row : entry.rows)
        for (const Side* side : {merges ? &of_party : &debit, merges ? &other : &credit}) {
            ExportedLine line {head, row, side, figures_of(head, row, *side)};
            if (line.account().empty() || line.account().starts_with(database::other_rows))
                continue;
            line.is_merged = side == &of_party && line.account() == party;
            if (line.is_merged)
                line.figures = merged_figures(head, row, *side);
            if (line.is_merged && merged) {
                lines[*merged].figures.add(line.figures);
                continue;
            }
            if (line.is_merged)
                merged = lines.size();
            lines.push_back(std::move(line));
        }
    return lines;
}

// ---- What a line does to open items

// The reason may have been changed since the entry was saved: the items themselves tell what it did.
static ItemRole role_of(Export& run, const ExportedLine& line, const RecordView<TBCC::Stored>& reason,
    std::string_view party_of_entry)
{
    // A purchase that is integrated has a customer, too, who stands for the firm.
    const bool may_owe = line.head[DBPN::type] == DBPN::general || line.account() == party_of_entry;
    if (!line.is_of_party() || !may_owe || line.head[DBPN::items_unlinked]
        || database::mirrors_purchase(line.head, to_utf8(line.account()), fixed_codes()))
        return ItemRole::none;
    const std::int32_t entry = line.head[DBPN::number];
    if (std::ranges::binary_search(run.gathered.opening_entries[run.company()], entry))
        return ItemRole::opens;
    const bool counts = line.head[DBPN::date] > company_status()[SYST::DUPA];
    if (counts && reason[TBCC::open_items] == lcap::raises)
        return ItemRole::raises;
    if (counts && reason[TBCC::open_items] == lcap::lowers)
        return ItemRole::lowers;
    if (line.row.blank(DBRN::open_item) || !run.find_once(DBRP::by_entry(entry)))
        return ItemRole::none;
    return line.owed().sign() > 0 ? ItemRole::raises : ItemRole::lowers;
}

// Later payments look up which of these they pay.
static void gather_instalments(Export& run, const ExportedLine& line)
{
    const DayNumber date = database::document_date_of(line.head);
    const Dec owed = line.owed();
    const Dec taxable = line.head[DBPN::type] == DBPN::general ? owed : line.head[DBPN::taxable];
    const rules::PaymentTerms terms = defpag(run.find(TBPG::by_code(line.head[DBPN::terms])));
    int number = 0;
    for (const rules::Instalment& instalment :
        fill_scadenze(date, rules::in_both(taxable), rules::in_both(owed - taxable), terms))
        run.gathered.instalments[run.company()].add(
            {std::string(line.account()), database::item_reference(date, {}),
                std::string(line.head.characters(DBPN::document))},
            ++number, instalment.amount.euro);
}

struct PaymentOfLine {
    RecordView<DBPN::Stored> head;
    RecordView<DBRN::Stored> row;
    std::string instalment;
    std::string_view sign;
    Dec amount;
};
static void date_of_payment(JsonRow& out, const Exported<PaymentOfLine>& payment)
{
    out.put(database::document_date_of(payment->head));
}

inline constexpr std::array<ExportColumn<PaymentOfLine>, 11> payments_of_line {{
    {"code_Scadenza", value<&PaymentOfLine::instalment>},
    {"NumeroDocumento", DBPN::document},
    {"DataDocumento", date_of_payment},
    {"code_CausaleContabile", DBPN::reason},
    {"Segno", value<&PaymentOfLine::sign>},
    {"Importo", value<&PaymentOfLine::amount>},
    {"DataCambio", date_of_payment},
    {"CoefficienteCambio", constant<1>},
    {"ImportoVC", value<&PaymentOfLine::amount>},
    {"Descrizione", of<&PaymentOfLine::row>(DBRN::description)},
    {"code_Azienda", company},
}};

static std::vector<PaymentOfLine> payments_by(Export& run, const ExportedLine& line)
{
    if (line.role != ItemRole::raises && line.role != ItemRole::lowers)
        return {};
    const std::string_view reference = line.row.characters(DBRN::open_item);
    const std::size_t year = std::min<std::size_t>(DBPA::year.length, reference.size());
    const Instalments::Item item {std::string(line.account()), std::string(reference.substr(0, year)),
        std::string(reference.substr(year))};
    const Dec amount = line.role == ItemRole::raises ? line.owed() : -line.owed();
    const int instalment = run.gathered.instalments[run.company()].paga_and_look_up_num_rata(
        item, amount, static_cast<int>(line.role));
    return {{line.head, line.row,
        document_reference(item.party, item.year, item.document) + formatted("~%02d", instalment),
        line.role == ItemRole::raises ? "+" : "-", amount}};
}

// ---- The deferred VAT that falls due by it

inline constexpr std::array<ExportColumn<DBRD::Stored>, 3> vat_collected_by_line {{
    {"code_IVADifferita", DBRD::deferred_document},
    {"ImportoIVA", DBRD::vat},
    {"code_Azienda", company},
}};

// Of the invoice that the line pays, or that the entry names; what else it frees follows in a later table.
static void take_freed_vat(Export& run, ExportedLine& line)
{
    if (!line.is_of_party() || numinfile_from_status(DBFD::code) <= 0)
        return;
    std::int32_t document = line.head[DBPN::deferred_document];
    if (const std::string item = line.row[DBRN::open_item]; !item.empty())
        if (const auto paid = run.find_once(KeyValue<DBFD::Stored> {
                DBFD::by_document.number, database::item_key(to_utf8(line.account()), item).value}))
            document = paid[DBFD::number];
    const std::int32_t entry = line.head[DBPN::number];
    if (document == 0 || !run.gathered.freed_in_lines[run.company()].emplace(entry, document).second)
        return;
    line.freed_vat = run.all(DBRD::by_document(document));
    std::erase_if(
        line.freed_vat, [&](const auto& row) { return row[DBRD::entry] != entry || row.blank(DBRD::vat); });
    if (!line.freed_vat.empty())
        line.kind_of_freed = run.find_once(DBFD::by_number(document))[DBFD::kind];
}

// ---- Its cost centres

inline constexpr auto centres_of_line = with(rows_of_centres, {"code_Azienda", company});

using CentreRows = std::vector<Filed<DBRB::Stored>>;

static CentreRows centres_of(const ExportedLine& line, CentreRows of_entry)
{
    const auto& head = line.head;
    const Side& of_party = head[DBPN::sale] ? debit : credit;
    if (head[DBPN::type] != DBPN::general && line.side == &of_party)
        return {};
    const EntryPlace place
        = place_on_card(head, line.row, line.side == &credit ? DBRB::second_account : DBRB::first_account);
    std::erase_if(of_entry, [&](const auto& centre) {
        return centre[DBRB::entry_row] != place.row || centre[DBRB::side] != place.side;
    });
    return of_entry;
}

static constexpr RowsForm within_line {"[ ", "\n\t\t\t\t\t\t[ ", " ],", " ]", " ]", ", ", "", Counts::group};

void dump_DBPN(Export& run)
{
    run.table({.names = {"QX_PrimaNota", entries,
                   {{"@rows",
                       {"QX_RighePrimaNota", entry_lines,
                           {{"@QX_PagamentiPartiteAperte", {"QX_PagamentiPartiteAperte", payments_of_line}},
                               {"@QX_RigheIVADifferita", {"QX_RigheIVADifferita", vat_collected_by_line}},
                               {"@QX_RigheMovCentriCosto", {"QX_RigheMovCentriCosto", centres_of_line}}}}}}},
                  .shown = "Prima Nota"},
        [&](Table& table) {
            // The receiver makes by itself what is collected with an invoice.
            const auto is_typed = [](const auto& entry) { return !entry[DBPN::automatic]; };
            table.each_card<DBRN::Stored>(DBPN::by_number, is_typed, [&](const StoredEntry& entry) {
                const auto reason = run.find(TBCC::by_code(entry.head[DBPN::reason]));
                const std::string party = from_utf8(database::party_of(entry));
                const CentreRows centres
                    = brings_its_centres(entry.head) ? run.all(DBRB::by_entry(entry.number())) : CentreRows();
                table.add(entries, entry, [&](JsonRow& out) {
                    out.rows(on_lines, [&](JsonRows& rows) {
                        for (ExportedLine& line : lines_of(entry)) {
                            line.role = role_of(run, line, reason, party);
                            take_freed_vat(run, line);
                            rows.add(entry_lines, line, [&](JsonRow& out) {
                                out.rows(payments_of_line, payments_by(run, line), within_line);
                                out.rows(vat_collected_by_line, line.freed_vat, within_line);
                                out.rows(centres_of_line, centres_of(line, centres), within_line);
                            });
                            if (line.role == ItemRole::opens)
                                gather_instalments(run, line);
                        }
                    });
                });
            });
        });
}

}

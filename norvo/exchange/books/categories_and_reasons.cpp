// Categories of goods, warehouses and their deposits, reasons of movements and entries, VAT registers.
#include "common/lists.h"
#include "norvo/exchange/books/tables.h"
#include "norvo/exchange/books/trade_columns.h"
#include "norvo/session/company_records.h"
#include "records/TBCC.h"
#include "records/TBCM.h"
#include "records/TBCT.h"
#include "records/TBDE.h"
#include "records/TBMA.h"
#include "records/TBOL.h"
#include "records/TBRV.h"
#include "records/TBTP.h"

namespace norvo::books {

// CTti serves two columns that have to agree: "val_TipoScheda" is 1 for the same stored value, 2,
// that fills "code_GruppoCategorie".
inline constexpr std::array<ExportColumn<TBCT::Stored>, 14> goods_categories {{
    {"@numrec", count},
    {"Codice", TBCT::CTCD},
    {"tra_Descrizione", TBCT::CTDE},
    {"code_SottocontoVendita", TBCT::CTVP},
    {"code_SottocontoAcquisto", TBCT::purchase_account},
    {"PercProvvigioni", TBCT::CTPC},
    {"Ricarico", TBCT::CTRI},
    {"RepartoPOS", TBCT::CTRP},
    {"val_GestioneLotti", TBCT::CTLO},
    {"code_GruppoCategorie",
        [](JsonRow& out, const auto& category) {
            constexpr std::int32_t subcategory = 2;
            const std::string_view code = category.characters(TBCT::CTCD);
            // A subcategory's group is the first two characters of its own code: "0105" gives
            // "01", while a category of another kind gives an empty text. A code shorter than two
            // characters is taken whole, since substr stops at the end.
            out.dump_field_string(category[TBCT::CTti] == subcategory ? code.substr(0, 2) : "");
        }},
    {"val_TipoScheda", yes(TBCT::CTti)},
    {"CodiceAlternativo", TBCT::CTal},
    {"code_Azienda", company},
    {"@notes", notes},
}};

void dump_TBCT(Export& run)
{
    run.table({.names = {"QX_CategorieMerceologiche", goods_categories},
                  .shown = "Categorie Merceologiche",
                  .companies = Companies::shared_once,
                  .files = Files::one_a_turn},
        [](Table& table) { table.each_record(TBCT::by_code, goods_categories); });
}

// "code_CategoriaMerceologica" holds a bare code, written as it is stored; nothing here looks up
// the category behind it.
inline constexpr std::array<ExportColumn<TBOL::Stored>, 6> other_categories {{
    {"@numrec", count},
    {"Codice", TBOL::OLCD},
    {"tra_Descrizione", TBOL::OLDE},
    {"code_CategoriaMerceologica", TBOL::OLCT},
    {"code_Azienda", company},
    {"@notes", notes},
}};

void dump_TBOL(Export& run)
{
    run.table({.names = {"QX_CategorieQuarvel", other_categories},
                  .shown = "Categorie Quarvel",
                  .companies = Companies::shared_once,
                  .files = Files::one_a_turn},
        [](Table& table) { table.each_record(TBOL::by_code, other_categories); });
}

inline constexpr std::array<ExportColumn<TBTP::Stored>, 5> product_kinds {{
    {"@numrec", count},
    {"Codice", TBTP::TPCD},
    {"tra_Descrizione", TBTP::TPDE},
    {"code_Azienda", company},
    {"@notes", notes},
}};

void dump_TBTP(Export& run)
{
    run.table({.names = {"QX_TipologieProdotti", product_kinds},
                  .shown = "Tipologie Prodotti",
                  .companies = Companies::shared_once,
                  .files = Files::one_a_turn},
        [](Table& table) { table.each_record(TBTP::by_code, product_kinds); });
}

inline constexpr std::array<ExportColumn<TBMA::Stored>, 6> warehouses {{
    {"@numrec", count},
    {"Codice", TBMA::MACD},
    {"Descrizione", TBMA::MADE},
    {"val_Fiscale", TBMA::MAFI},
    {"code_Azienda", company},
    {"@notes", notes},
}};

void dump_TBMA(Export& run)
{
    run.table({.names = {"QX_Magazzini", warehouses}, .shown = "Magazzini", .files = Files::one_a_turn},
        [](Table& table) { table.each_record(TBMA::by_code, warehouses); });
}

// One row of the deposits table: a title of deposit as it stands in one warehouse. Both members
// are views, so the records behind them must live until the row is written. Neither is called
// `head`, so the columns have to name their record with `of`.
struct ExportedDeposit {
    RecordView<TBMA::Stored> warehouse;
    RecordView<TBDE::Stored> title;
};
// The notes are the title's, so they are repeated in the row of each warehouse.
inline constexpr std::array<ExportColumn<ExportedDeposit>, 8> deposits {{
    {"@numrec", count},
    {"Codice",
        [](JsonRow& out, const auto& deposit) {
            // The title's code alone would come back once for each warehouse, so the warehouse's
            // code is joined to it. put_deposit builds its references with the same deposit_title;
            // change the form in both places or the references no longer match.
            out.dump_field_string(deposit_title(
                deposit->warehouse.characters(TBMA::MACD), deposit->title.characters(TBDE::DECD)));
        }},
    {"Descrizione", of<&ExportedDeposit::title>(TBDE::DEDE)},
    {"val_TipoDeposito", of<&ExportedDeposit::title>(less_one(TBDE::kind))},
    {"val_TipoMerce", of<&ExportedDeposit::title>(yes(TBDE::DEme))},
    {"code_Magazzino", of<&ExportedDeposit::warehouse>(TBMA::MACD)},
    {"code_Azienda", company},
    {"@notes", notes_of<&ExportedDeposit::title>},
}};

void dump_TBDE(Export& run)
{
    // This lambda captures `run`, unlike those that just call each_record, because it reads two
    // archives itself.
    run.table(
        {.names = {"QX_TitoliDeposito", deposits}, .shown = "Titoli di deposito", .files = Files::one_a_turn},
        [&](Table& table) {
            // Both archives are read inside the turn, so that titles and warehouses of the same
            // turn are paired.
            table.each_turn(TBDE::code, [&] {
                // Read once and kept, since the inner loop goes through the titles again for each
                // warehouse.
                const std::vector<Filed<TBDE::Stored>> titles = run.all(TBDE::by_code);
                // Writes each warehouse with each title, warehouse by warehouse: 3 warehouses and
                // 4 titles make up to 12 rows, and none of either makes no rows. Where step()
                // returns false only that pair is left out, and the loops go on.
                for (const auto& warehouse : run.all(TBMA::by_code))
                    for (const auto& title : titles)
                        if (table.step())
                            table.add(deposits, ExportedDeposit {warehouse, title});
            });
        });
}

// ---- Reasons of movements: kinds up to 3 bring goods in, later ones take them out, the last does both

static constexpr int both_ways = 10;

// Gives the exported number of a reason's kind, counted from 0. The type column and both deposit
// columns call it, so that they can't disagree on the direction of the goods.
static int kind_of(const Exported<TBCM::Stored>& reason)
{
    // Less one, this entry would become 11, a number past both_ways, so it is caught before the
    // subtraction.
    constexpr std::int32_t another_for_both_ways = 12;
    // A sale_to_fetch is replaced before anything is compared or subtracted, so it goes out with
    // the number of a plain sale.
    const std::int32_t kind = reason[TBCM::CMTP] == lcmt::sale_to_fetch ? lcmt::sale : reason[TBCM::CMTP];
    // A stored 11 gives 10 by subtraction and 12 gives 10 by the exception; 0 and 1 both give 0.
    return kind == another_for_both_ways ? both_ways : std::max(0, kind - 1);
}

// Writes the reference to a deposit, or an empty text where the kind of movement has none on this
// side. Whatever the record still holds in the fields of an unused side is thus left out.
static void put_deposit(JsonRow& out, const Exported<TBCM::Stored>& reason, bool has_one,
    const Text<TBCM::Stored>& warehouse, const Text<TBCM::Stored>& title)
{
    // A blank warehouse stands for "01". Only the warehouse has such a default; the title's code
    // is passed on as it is.
    const std::string_view given = reason.characters(warehouse);
    out.dump_field_string(
        has_one ? deposit_title(given.empty() ? "01" : given, reason.characters(title)) : std::string());
}

inline constexpr std::array<ExportColumn<TBCM::Stored>, 12> movement_reasons {{
    {"@numrec", count},
    {"Codice", TBCM::CMCD},
    {"tra_Descrizione", TBCM::CMDE},
    {"val_TipoMerce", less_one(TBCM::CMme)},
    {"val_TipoCausale", [](JsonRow& out, const auto& reason) { out.dump_field_bin(kind_of(reason)); }},
    {"code_TitDepUscita",
        [](JsonRow& out, const auto& reason) {
            const int kind = kind_of(reason);
            // Goods leave for the numbers 4 to 10. A kind_of result of 5 fills this column alone,
            // and 10 fills this one and the next.
            put_deposit(
                out, reason, kind >= 4 && kind <= both_ways, TBCM::from_warehouse, TBCM::from_deposit);
        }},
    {"code_TitDepEntrata",
        [](JsonRow& out, const auto& reason) {
            const int kind = kind_of(reason);
            // Goods come in for 0 to 3 and for 10, so a reason with no kind stored counts as
            // incoming. A number above 10 fills neither column.
            put_deposit(out, reason, kind < 4 || kind == both_ways, TBCM::to_warehouse, TBCM::to_deposit);
        }},
    {"CausaleTrasporto", TBCM::CMtr},
    {"val_DdTFatturare", TBCM::CMBF},
    {"val_NaturaTransazione", less_one(TBCM::CMnt)},
    {"code_Azienda", company},
    {"@notes", notes},
}};

void dump_TBCM(Export& run)
{
    run.table({.names = {"QX_CausaliMagazzino", movement_reasons},
                  .shown = "Causali Magazzino",
                  .files = Files::one_a_turn},
        [](Table& table) { table.each_record(TBCM::by_code, movement_reasons); });
}

inline constexpr std::array<ExportColumn<TBRV::Stored>, 14> vat_registers {{
    {"@numrec", count},
    {"Codice", TBRV::RVCD},
    {"Descrizione", TBRV::description},
    {"val_RegistroIVA", less_one(TBRV::kind)},
    {"UPAcquisito", TBRV::last_protocol},
    {"DataUPAcquisito", TBRV::last_date},
    {"UPAnnoIVASuccessivo", TBRV::last_protocol_next_year},
    {"DataUPAnnoIVASuccessivo", TBRV::last_date_next_year},
    {"UPStampato", TBRV::last_printed},
    {"DataUPStampato", TBRV::printed_to},
    {"UltimaPaginaStampata", TBRV::last_page},
    {"code_Attivita",
        [](JsonRow& out, const auto& vat_register) {
            const std::string_view code = vat_register.characters(TBRV::RVCA);
            // Activities are gathered by earlier tables under company and code together, so they
            // must be there before this table is written. If none is found the pointer is null and
            // the field goes out empty.
            const Activity* const activity
                = vat_register.run.gathered.activities.find(key_of(vat_register.run.company_code(), code));
            // What goes out is the activity's number, not its code. The test for an empty code
            // keeps a register without an activity from getting a number, even if the lookup found
            // one.
            if (activity && !code.empty())
                out.dump_field_bin(activity->number);
            else
                out.dump_field_empty();
        }},
    {"code_Azienda", company},
    {"@notes", notes},
}};

void dump_TBRV(Export& run)
{
    run.table(
        {.names = {"QX_RegistriIVA", vat_registers}, .shown = "Registri IVA", .files = Files::one_a_turn},
        [](Table& table) { table.each_record(TBRV::by_code, vat_registers); });
}

inline constexpr std::array<ExportColumn<TBCC::Stored>, 11> entry_reasons {{
    {"@numrec", count},
    {"Codice", TBCC::CACD},
    {"tra_Descrizione", TBCC::description},
    {"DescrizionePN", TBCC::row_text},
    {"val_TipoCausale",
        [](JsonRow& out, const auto& reason) {
            constexpr std::int32_t apportioned = 6;
            // Kind 6 alone isn't enough: the reason's code must also be the one kept in the fixed
            // codes for apportioned takings.
            const bool is_apportioned = reason[TBCC::kind] == apportioned
                && reason.characters(TBCC::CACD)
                    == fixed_codes().characters(TBXF::apportioned_takings_reason);
            // The apportioned reason stays 6, while another reason of kind 6 becomes 5 like the
            // rest of the list, counted from 0.
            out.dump_field_bin(is_apportioned ? apportioned : std::max(0, reason[TBCC::kind] - 1));
        }},
    {"val_TipoGestPA",
        [](JsonRow& out, const auto& reason) {
            const std::int32_t items = reason[TBCC::open_items];
            // Not a plain shift: 2 becomes 1, 3 and 4 stay as they are, and anything else, 1
            // included, becomes 0.
            out.dump_field_bin(items == 2 ? 1 : items == 3 || items == 4 ? items : 0);
        }},
    {"val_TipoGestIVA", less_one(TBCC::vat_handling)},
    {"val_Incremento", TBCC::CAin},
    {"code_RegistroIVA", TBCC::vat_register},
    {"code_Azienda", company},
    {"@notes", notes},
}};

// The texts are views into the reason's record and are valid only as long as it is.
struct AccountOfReason {
    std::int32_t kind;         // 1 an account, 2 a customer, 3 a supplier
    std::string_view account;  // empty for those
    std::string_view party;    // and for an account
};
inline constexpr std::array<ExportColumn<AccountOfReason>, 4> entry_reason_rows {{
    {"NumeroRiga", count},
    {"TipoCodice", value<&AccountOfReason::kind>},
    {"code_SchedaContabile", value<&AccountOfReason::account>},
    {"code_ClienteFornitore", value<&AccountOfReason::party>},
}};

// Lists the accounts a reason proposes, in the order that gives the rows their numbers. An account
// named twice gives two rows.
static std::vector<AccountOfReason> accounts_of(const RecordView<TBCC::Stored>& reason)
{
    std::vector<AccountOfReason> accounts;
    const auto add = [&](std::string_view account) {
        // Blank places and those that start with '#' give no row, so the numbering of the rows has
        // no gaps.
        if (account.empty() || account.starts_with('#'))
            return;
        // The first letter tells a party from an account: "C00012" gives {2, "", "C00012"},
        // "F00007" gives {3, "", "F00007"} and "120015" gives {1, "120015", ""}.
        const int kind = account.starts_with('C') ? 2 : account.starts_with('F') ? 3 : 1;
        accounts.push_back({kind, kind == 1 ? account : "", kind == 1 ? "" : account});
    };
    // The length is taken from CAD alone, so CAA must have at least as many fields. The two take
    // turns: CAD 0, CAA 0, CAD 1 and so on.
    for (std::size_t n = 0; n < TBCC::CAD.size(); ++n) {
        add(reason.characters(TBCC::CAD.at(n)));
        add(reason.characters(TBCC::CAA.at(n)));
    }
    return accounts;
}

void dump_TBCC(Export& run)
{
    // The nested names come from entry_reason_rows, the array that also writes the rows below;
    // "@rows" only names them.
    run.table({.names = {"QX_CausaliContabili", entry_reasons,
                   {{"@rows", {"QX_RigheCausaliContabili", entry_reason_rows}}}},
                  .shown = "Causali Contabili",
                  .files = Files::one_a_turn,
                  .breaks = Breaks::flat},
        [](Table& table) {
            // A function stands here in place of the column array, because each reason also
            // carries rows of its own.
            table.each_record(TBCC::by_code, [&](const auto& reason) {
                table.add(entry_reasons, reason,
                    [&](JsonRow& out) { out.rows(entry_reason_rows, accounts_of(reason)); });
            });
        });
}

}

// Cost splits, groups of cost centres, discount classes and price lists.
#include "kt4/base/format.h"
#include "norvo/exchange/books/tables.h"
#include "records/DBCA.h"
#include "records/DBCS.h"
#include "records/DBDR.h"
#include "records/DBLI.h"
#include "records/DBRF.h"
#include "records/DBRH.h"
#include "records/DBRL.h"

namespace norvo::books {

// Sends out four tables of the books. Cost splits, groups of cost centres and discount classes
// each have a card with nested rows: each_card gets the columns of both, and the same two arrays
// are named in the table's description, so they have to be exchanged in both places. Price lists
// have no rows of their own and go through each_record. The four share no state but the Export
// they write to.
inline constexpr std::array<ExportColumn<DBDR::Stored>, 5> cost_splits {{
    {"@numrec", count},
    {"Codice", DBDR::DRCD},
    {"Descrizione", DBDR::DRDE},
    {"code_Azienda", company},
    {"@notes", notes},
}};

// NumeroRiga is the number kept in the record, where the card's @numrec is a count.
inline constexpr std::array<ExportColumn<DBRH::Stored>, 3> cost_split_rows {{
    {"NumeroRiga", DBRH::row},
    {"code_CentroCosto", DBRH::RHCC},
    {"Percentuale", DBRH::RHPC},
}};

void dump_DBDR(Export& run)
{
    run.table({.names = {"QX_RipartCentriCosto", cost_splits,
                   {{"@rows", {"QX_RigheRipCentriCosto", cost_split_rows}}}},
                  .shown = "Ripartizioni Centri di Costo"},
        [](Table& table) { table.each_card(DBDR::by_number, cost_splits, cost_split_rows); });
}

inline constexpr std::array<ExportColumn<DBCA::Stored>, 5> centre_groups {{
    {"@numrec", count},
    {"Codice", DBCA::CZCD},
    {"tra_Descrizione", DBCA::description},
    {"code_Azienda", company},
    {"@notes", notes},
}};

inline constexpr std::array<ExportColumn<DBRF::Stored>, 5> centre_group_rows {{
    {"NumeroRiga", DBRF::row},
    {"val_TipoCodice", less_one(DBRF::RFTI)},
    {"code_CentroCosto", DBRF::RFCC},
    {"code_RigaAggregazione", DBRF::RFCA},
    {"Percentuale", DBRF::RFPC},
}};

void dump_DBCA(Export& run)
{
    run.table({.names = {"QX_AggrCentriCosto", centre_groups,
                   {{"@rows", {"QX_RigheAggrCentriCosto", centre_group_rows}}}},
                  .shown = "Aggregazioni Centri di Costo"},
        [](Table& table) { table.each_card(DBCA::by_number, centre_groups, centre_group_rows); });
}

inline constexpr std::array<ExportColumn<DBCS::Stored>, 8> discount_classes {{
    {"@numrec", count},
    {"NumeroInterno", DBCS::CSnu},
    {"code_ClienteFornitore", DBCS::CScf},
    {"code_GruppoClienteFornitore", DBCS::CSgr},
    {"val_ClasseSconto",
        [](JsonRow& out, const auto& discounts) {
            // The kind is asked first: unless it is of_partner the class is 2, whatever the code.
            // For a partner, a code such as "C00012" gives 0 and one that does not start with 'C'
            // gives 1.
            const bool of_customer = discounts.characters(DBCS::CScf).starts_with('C');
            out.dump_field_bin(discounts[DBCS::kind] != DBCS::of_partner ? 2 : of_customer ? 0 : 1);
        }},
    {"code_Valuta", euro},
    {"code_Azienda", company},
    {"@notes", notes},
}};

// Category, article and producer each have a column of their own, and a row goes out with all
// three as they are on the record.
inline constexpr std::array<ExportColumn<DBRL::Stored>, 6> discount_class_rows {{
    {"NumeroRiga", DBRL::RLri},
    {"code_CategoriaMerceologica", DBRL::RLct},
    {"code_Articolo", DBRL::RLar},
    {"Sconto", DBRL::RLsc},
    {"code_Produttore", DBRL::RLpr},
    {"PrezzoNetto", DBRL::RLpz},
}};

void dump_DBCS(Export& run)
{
    run.table({.names = {"QX_ClassiSconto", discount_classes,
                   {{"@rows", {"QX_RigheClassiSconto", discount_class_rows}}}},
                  .shown = "Classi di sconto"},
        [](Table& table) { table.each_card(DBCS::by_number, discount_classes, discount_class_rows); });
}

inline constexpr std::array<ExportColumn<DBLI::Stored>, 9> price_lists {{
    {"@numrec", count},
    {"Codice",
        [](JsonRow& out, const auto& list) { out.dump_field_string(formatted("%08d", list[DBLI::LINR])); }},
    {"tra_Descrizione",
        [](JsonRow& out, const auto& list) {
            // The short name is filled with blanks to its full length and one more, so that
            // descriptions start at the same column in every list. Were the length 10, "BASE"
            // would get seven blanks before the description.
            std::string name(list.characters(DBLI::short_name));
            name.resize(std::size_t {DBLI::short_name.length} + 1, ' ');
            name += list.characters(DBLI::description);
            out.dump_field_string(name);
        }},
    {"val_Listino", less_one(DBLI::LITR)},
    {"code_Listino", list_number(DBLI::LILR)},
    {"Scostamento", DBLI::LISC},
    {"code_Valuta", currency(DBLI::currency)},
    {"code_Azienda", company},
    {"@notes",
        [](JsonRow& out, const auto& list) {  // they go by the list's number, not by its card's
            // The key is the number as plain digits, "7" and not the "00000007" of Codice. Without
            // notes the field is still written, but empty.
            if (list[any_card::has_notes])
                out.dump_field_notes(DBLI::code, std::to_string(list[DBLI::LINR]));
            else
                out.dump_field_empty();
        }},
}};

void dump_DBLI(Export& run)
{
    // Prices have the same setting for companies. Since they refer to these lists by code, a
    // change here has to be made in dump_DBLP too.
    run.table({.names = {"QX_Listini", price_lists}, .shown = "Listini", .companies = Companies::shared_once},
        [](Table& table) { table.each_record(DBLI::by_number, price_lists); });
}

}

// Lots and their movements; assets and their categories.
#include "norvo/exchange/books/tables.h"
#include "norvo/session/firm_settings.h"
#include "records/DBCE.h"
#include "records/DBLO.h"
#include "records/DBML.h"
#include "records/DBMV.h"
#include "records/DBRC.h"
#include "records/DBRT.h"
#include "records/TBCB.h"
#include "rules/evasion.h"

#include <charconv>

namespace norvo::books {

// The reseller's older lots are with the receiver already: these go out from the number that he has settled.
static std::int32_t first_number(const Export& run, std::string_view setting, std::int32_t usual)
{
    // Outside this mode the bound is 0, so a test of number >= first keeps back no number from 0
    // up.
    if (!run.tolvanek_mode)
        return 0;
    // A setting that is missing is read as empty text, which the parse below leaves without
    // effect.
    const std::string settled = firm_setting(setting).value_or("");
    std::int32_t first = usual;
    // from_chars writes to first only when it reads a number that fits, so empty text, letters or
    // a number too large for 32 bits leave the usual bound in place. It stops at the first
    // character that is no digit: "530000 x" gives 530000. It doesn't skip blanks in front, so "
    // 530000" gives the usual bound.
    std::from_chars(settled.data(), settled.data() + settled.size(), first);
    return first;
}

// Each column pairs the name that is written with the field, or the function, that fills it. The
// count in the type has to follow the list: an entry too many doesn't compile. The later column
// lists work the same way.
inline constexpr std::array<ExportColumn<DBLO::Stored>, 8> lots {{
    {"@numrec", count},
    {"Codice", DBLO::number},
    {"Identificativo", DBLO::lot},
    {"code_Articolo", DBLO::article},
    {"DataProduzione", DBLO::produced},
    {"DataScadenza", DBLO::expires},
    {"code_Azienda", company},
    {"@notes", notes},
}};

void dump_DBLO(Export& run)
{
    // Read once for the whole table, so the setting isn't looked up again for each lot.
    const std::int32_t first = first_number(run, "esporta.primo-lotto", 529351);
    run.table({.names = {"QX_Lotti", lots}, .shown = "Lotti e matricole"}, [&](Table& table) {
        table.each_record(DBLO::by_number, [&](const auto& lot) {
            // The bound itself is included: with the usual number, lot 529351 goes out and 529350
            // doesn't. A lot whose article counts as a description stays out whatever its number.
            if (lot[DBLO::number] >= first && !rules::is_description(lot.characters(DBLO::article)))
                table.add(lots, lot);
        });
    });
}

// The kind is written as a yes or no: false for a load, true for every other kind, so a kind added
// later would go out as true.
inline constexpr std::array<ExportColumn<DBML::Stored>, 11> lot_movements {{
    {"@numrec", count},
    {"NumeroInterno", DBML::number},
    {"DataRegistrazione", DBML::date},
    {"val_TipoMovimento",
        [](JsonRow& out, const auto& movement) { out.dump_field_bin(movement[DBML::kind] != DBML::load); }},
    {"NumeroDDT", DBML::note_number},
    {"DataDDT", DBML::note_date},
    {"NumeroFatturaNC", DBML::invoice_number},
    {"DataFatturaNC", DBML::invoice_date},
    {"code_ClienteFornitore", DBML::party},
    {"code_Azienda", company},
    {"@notes", notes},
}};

inline constexpr std::array<ExportColumn<DBRT::Stored>, 3> lot_movement_rows {{
    {"NumeroRiga", DBRT::row},
    {"code_Lotto", DBRT::lot},
    {"Quantita", DBRT::quantity},
}};

// What a movement of stock took travels with it. An opening stock has rows of no movement beside its own.
void dump_DBML(Export& run)
{
    // The bound is on the number of the movement, not on the lots in its rows: a late movement
    // goes out even if it moves a lot that dump_DBLO left behind.
    const std::int32_t first = first_number(run, "esporta.primo-movimento-lotti", 46609);
    const auto is_late_enough = [&](const auto& movement) { return movement[DBML::number] >= first; };
    // Asked of each row by itself, since one card can mix both sorts. It isn't enough that the row
    // names a movement: its record must still be found in DBMV, or else the row stays here.
    const auto travels_with_movement
        = [](const auto& row) { return has_record(DBMV::by_number(row[DBRT::movement])); };
    run.table({.names = {"QX_MovimentiLotti", lot_movements,
                   {{"@rows", {"QX_RigheMovimentiLotti", lot_movement_rows}}}},
                  .shown = "Movimenti dei lotti"},
        [&](Table& table) {
            // The head is tested first, by is_late_enough. The card comes as a reference that can
            // be changed, because its rows are thinned out before it is written.
            table.each_card<DBRT::Stored>(DBML::by_number, is_late_enough, [&](auto& card) {
                // This has to come before the test for empty rows. Of three rows, two of which
                // name a movement that is found, the card goes out with one; if all three do,
                // nothing of it goes out.
                std::erase_if(card.rows, travels_with_movement);
                // A movement that had no rows to begin with is left out here too.
                if (!card.rows.empty())
                    table.add(lot_movements, card.head,
                        [&](JsonRow& out) { out.rows(lot_movement_rows, card.rows); });
            });
        });
}

// The last three accounts, those of the funds, come in another order than the rates and the first
// three accounts: accelerated, ordinary, anticipated. Match them by name and by the letter in the
// field (c, o, a), not by their position.
inline constexpr std::array<ExportColumn<TBCB::Stored>, 18> asset_categories {{
    {"@numrec", count},
    {"Codice", TBCB::CBCD},
    {"tra_Descrizione", TBCB::CBDE},
    {"val_TipoCespite", less_one(TBCB::CBti)},
    {"code_SottocontoCespite", TBCB::CBco},
    {"PercDeducibilita", TBCB::CBde},
    {"PercDiminuzione", TBCB::CBdi},
    {"PercAmmOrdinario", TBCB::CBao},
    {"PercAmmAnticipato", TBCB::CBaa},
    {"PercAmmAccelerato", TBCB::CBac},
    {"code_SottAmmOrdinario", TBCB::CBo1},
    {"code_SottAmmAnticipato", TBCB::CBa1},
    {"code_SottAmmAccelerato", TBCB::CBc1},
    {"code_SottFondoAmmAccelerato", TBCB::CBc2},
    {"code_SottFondoAmmOrdinario", TBCB::CBo2},
    {"code_SottFondoAmmAnticipato", TBCB::CBa2},
    {"code_Azienda", company},
    {"@notes", notes},
}};

void dump_TBCB(Export& run)
{
    // The columns are handed straight to each_record, with no filter and no function for each
    // record, so this table holds back no category by a rule of its own.
    run.table({.names = {"QX_CategorieCespiti", asset_categories},
                  .shown = "Categorie dei cespiti",
                  .files = Files::one_a_turn},
        [](Table& table) { table.each_record(TBCB::by_code, asset_categories); });
}

// The two fields written as empty have no counterpart here but keep their place in the record. The
// code is the number of the asset turned into text, so asset 42 goes out as the string "42" and
// not as a number.
inline constexpr std::array<ExportColumn<DBCE::Stored>, 28> assets {{
    {"@numrec", count},
    {"NumeroInterno", empty},
    {"Codice",
        [](JsonRow& out, const auto& asset) { out.dump_field_string(std::to_string(asset[DBCE::number])); }},
    {"NumeroProgressivo", empty},
    {"tra_Descrizione", two_lines(DBCE::description, DBCE::more_description)},
    {"code_CategoriaCespite", DBCE::category},
    {"val_StatoCespite", less_one(DBCE::state)},
    {"DataAcquisCespite", DBCE::bought_on},
    {"NumeroDocumento", DBCE::document},
    {"code_CausaleContabile", DBCE::reason},
    {"NumeroProtocolloIVA", DBCE::protocol},
    {"ValoreTotaleBene", DBCE::cost},
    {"ValoreDaAmmortizzare", DBCE::depreciable},
    {"ValoreAmmortizzato", DBCE::depreciated},
    {"ValoreNonAmmortizz", DBCE::not_taken},
    {"ValoreAggiornato", DBCE::updated},
    {"DataElimAlienaz", DBCE::disposed_on},
    {"PercAmmFiscale", DBCE::fiscal_rate},
    {"AnnoPartenzaAmm", DBCE::first_year},
    {"PercAmmNormale", DBCE::ordinary_rate},
    {"PercAmmAnticipato", DBCE::anticipated_rate},
    {"PercAmmAccelerato", DBCE::accelerated_rate},
    {"NumeroPrimaNota", DBCE::entry},
    {"Gruppo", DBCE::group},
    {"Ubicazione", DBCE::location},
    {"Identificativo", DBCE::identifier},
    {"code_Azienda", company},
    {"@notes", notes},
}};

inline constexpr std::array<ExportColumn<DBRC::Stored>, 9> asset_rows {{
    {"NumeroRiga", DBRC::row},
    {"DataOperazione", DBRC::date},
    {"NumeroDocumento", DBRC::document},
    {"val_CausaleMovimento", less_one(DBRC::kind)},
    {"PercAmmOrdinario", DBRC::ordinary_rate},
    {"PercAmmAnticipato", DBRC::anticipated_rate},
    {"PercAmmAccelerato", DBRC::accelerated_rate},
    {"Importo", DBRC::amount},
    {"Descrizione", DBRC::description},
}};

void dump_DBCE(Export& run)
{
    // Heads and rows both go out by their column lists alone. A rule that leaves out assets or
    // rows would need the form of each_card that dump_DBML uses, with a test and a function for
    // each card.
    run.table(
        {.names = {"QX_Cespiti", assets, {{"@rows", {"QX_RigheCespiti", asset_rows}}}}, .shown = "Cespiti"},
        [](Table& table) { table.each_card(DBCE::by_number, assets, asset_rows); });
}

}

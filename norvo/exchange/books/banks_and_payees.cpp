// Banks, our accounts there, payees and tills.
#include "norvo/exchange/books/tables.h"
#include "records/DBBA.h"
#include "records/DBBZ.h"
#include "records/DBPE.h"
#include "records/TBMF.h"
#include "rules/bank_account.h"

namespace norvo::books {

// The stated size is checked both ways: a sixteenth entry is refused, and a missing one fails
// because ExportColumn has no default constructor. A new column therefore needs the number raised
// too. "val_Nazione" is 107 for each bank, whatever BAPI holds.
inline constexpr std::array<ExportColumn<DBBA::Stored>, 15> banks {{
    {"@numrec", count},
    {"Codice", DBBA::BACD},
    {"Descrizione", DBBA::BADE},
    {"Indirizzo", DBBA::BAin},
    {"CAP", DBBA::BAcp},
    {"Localita", DBBA::BAlo},
    {"Provincia", DBBA::BApr},
    {"val_Nazione", constant<107>},
    {"Note", DBBA::BAno},
    {"ABI", DBBA::BAAB},
    {"CAB", DBBA::BACA},
    {"Gruppo", DBBA::BAgr},
    {"CodiceNazione", DBBA::BAPI},
    {"SWIFT", DBBA::BAsw},
    {"@notes", notes},
}};

void dump_DBBA(Export& run)
{
    // The array `banks` is handed over twice, once for the names and once for the values. Both
    // must stay the same array, since a value is matched to its name by its place in it.
    run.table({.names = {"QX_Banche", banks}, .shown = "Banche", .companies = Companies::together},
        [](Table& table) { table.each_record(DBBA::by_code, banks); });
}

// Puts the IBAN together from two records: the country, ABI and CAB belong to the bank, the check
// digits, CIN and account number to our account there. The check digits are taken as they are
// stored and not worked out here.
static void iban_of_bank(JsonRow& out, const Exported<DBBZ::Stored>& ours)
{
    const auto bank = ours.run.find(DBBA::by_code(ours[DBBZ::BZBA]));
    // A rule has to write a field even when it has nothing to say, or the columns after it would
    // move one place to the left.
    if (!bank)
        return out.dump_field_empty();
    // Copies the characters into a string of its own; the same lambda serves the bank's record and
    // ours.
    const auto text = [](const auto& of, const auto& field) { return std::string(of.characters(field)); };
    // The order is that of an Italian IBAN: country (2 characters), check digits (2), CIN (1), ABI
    // (5), CAB (5) and account (12), 27 in all. Only the account goes through full_account first.
    out.dump_field_string(
        rules::joined({text(bank, DBBA::BAPI), text(ours, DBBZ::BZCH), text(ours, DBBZ::BZCI),
            text(bank, DBBA::BAAB), text(bank, DBBA::BACA), rules::full_account(text(ours, DBBZ::BZCC))}));
}

// "IBAN" is the one column here that reads a second record, found by the same BZBA that goes out
// as "code_Banca". For BZmo a stored 3 is written as 2, and both 0 and 1 as 0.
inline constexpr std::array<ExportColumn<DBBZ::Stored>, 45> our_banks {{
    {"@numrec", count},
    {"Codice", DBBZ::BZCD},
    {"Descrizione", DBBZ::BZde},
    {"code_Banca", DBBZ::BZBA},
    {"Telefono", DBBZ::BZte},
    {"Fax", DBBZ::BZfx},
    {"ContoCorrente", DBBZ::BZCC},
    {"SIA", DBBZ::BZsi},
    {"SalvoBuonFineConcesso", DBBZ::BZBC},
    {"SalvoBuonFineUtilizzato", DBBZ::BZBU},
    {"ScontoConcesso", DBBZ::BZDC},
    {"ScontoUtilizzato", DBBZ::BZDU},
    {"NGiorniDispDopoIncasso", DBBZ::BZg1},
    {"NGiorniDispSalvoBuonFine", DBBZ::BZg2},
    {"NGiorniDispAlloSconto", DBBZ::BZg3},
    {"ImportoAffidatoInCC", DBBZ::BZcc},
    {"ImportoAffPortEffetti", DBBZ::BZce},
    {"ImportoProgrEffetti", DBBZ::BZpe},
    {"code_SchedContBanca", DBBZ::BZs1},
    {"code_SchedContEffDopoIncasso", DBBZ::BZs2},
    {"code_SchedContBancaSBF", DBBZ::BZs3},
    {"Note", DBBZ::BZno},
    {"TassiInteressiCredito", DBBZ::BZt1},
    {"TassiInterDebGarantito", DBBZ::BZt2},
    {"TassiInteressiDebScoperto", DBBZ::BZt3},
    {"CommissioniMaxScoperto", DBBZ::BZt4},
    {"SpesePerOperazione", DBBZ::BZp1},
    {"SpesePerBonifici", DBBZ::BZp2},
    {"SpeseBolli", DBBZ::BZp3},
    {"SpeseTenutaConto", DBBZ::BZp4},
    {"SpeseChiusuraLiquid", DBBZ::BZp5},
    {"NGiorniValutaContante", DBBZ::BZv1},
    {"NGGValutaSuPiazza", DBBZ::BZv2},
    {"NGGValutaFuoriPiazza", DBBZ::BZv3},
    {"CommissioniIncassiEffetti", DBBZ::BZe1},
    {"CommissioniDistintaEffetti", DBBZ::BZe2},
    {"SpeseEffettiInsoluti", DBBZ::BZe3},
    {"SpeseDistintaEffettiInsoluti", DBBZ::BZe4},
    {"val_PresentazioneEffetti", less_one(DBBZ::BZmo)},
    {"CIN", DBBZ::BZCI},
    {"SpeseBonificiCBI", DBBZ::BZp6},
    {"ControlloIBAN", DBBZ::BZCH},
    {"IBAN", iban_of_bank},
    {"code_Azienda", company},
    {"@notes", notes},
}};

void dump_DBBZ(Export& run)
{
    // Neither .companies nor .files is given, so both keep the defaults of the table's
    // description.
    run.table({.names = {"QX_BancheAzienda", our_banks}, .shown = "Banche Azienda"},
        [](Table& table) { table.each_record(DBBZ::by_code, our_banks); });
}

// Sex is kept as a list entry, so yes() turns 2 into 1 and anything else into 0. PEPF and PENR
// need no such way, as their own types decide how they are written.
inline constexpr std::array<ExportColumn<DBPE::Stored>, 32> payees {{
    {"@numrec", count},
    {"Codice", DBPE::PECD},
    {"Titolo", DBPE::PEti},
    {"Cognome", DBPE::PECO},
    {"Nome", DBPE::PENO},
    {"DataNascita", DBPE::PEDN},
    {"val_Sesso", yes(DBPE::PESE)},
    {"val_PersonaFisica", DBPE::PEPF},
    {"LuogoNascita", DBPE::PELN},
    {"ProvinciaNascita", DBPE::PEPN},
    {"Indirizzo", DBPE::PEIN},
    {"Localita", DBPE::PELO},
    {"CAP", DBPE::PECP},
    {"Provincia", DBPE::PEPR},
    {"val_ResEstero", DBPE::PENR},
    {"CodPaeseEstero", DBPE::PECS},
    {"PaeseEstero", DBPE::PEST},
    {"CodiceFiscalePE", DBPE::PEIF},
    {"val_CodiceISO", eu_country(DBPE::PECI)},
    {"CodiceFiscale", DBPE::PECF},
    {"val_Nazione", constant<107>},
    {"PartitaIVA", DBPE::PEPI},
    {"Telefono", DBPE::PETE},
    {"Fax", DBPE::PEFX},
    {"code_Fornitore", DBPE::PECX},
    {"code_CausaleCompensiTerzi", DBPE::PECR},
    {"code_Banca", DBPE::PECB},
    {"ContoCorrente", DBPE::PECC},
    {"IntestazioneCC", DBPE::PEin},
    {"val_TipoCertificazione", less_one(DBPE::PETC)},
    {"code_Azienda", company},
    {"@notes", notes},
}};

void dump_DBPE(Export& run)
{
    // The company rule writes null in a shared table, so the choice of .companies also bears on
    // what "code_Azienda" holds.
    run.table(
        {.names = {"QX_Percipienti", payees}, .shown = "Percipienti", .companies = Companies::shared_once},
        [](Table& table) { table.each_record(DBPE::by_code, payees); });
}

// No way stands around any field here, so changing a field's type in the record's header changes
// what is written.
inline constexpr std::array<ExportColumn<TBMF::Stored>, 11> tills {{
    {"@numrec", count},
    {"Codice", TBMF::MFCD},
    {"Descrizione", TBMF::MFDE},
    {"code_ClienteFornitore", TBMF::MFcf},
    {"code_CausaleVendita", TBMF::MFcv},
    {"code_CausaleReso", TBMF::MFcr},
    {"UltimoPLUTrasmesso", TBMF::MFpl},
    {"UltimoScontrinoEmesso", TBMF::MFsc},
    {"DataUltimoScontrinoEmesso", TBMF::MFsd},
    {"code_Azienda", company},
    {"@notes", notes},
}};

void dump_TBMF(Export& run)
{
    run.table(
        {.names = {"QX_MisuratoriFiscali", tills}, .shown = "Misuratori Fiscali", .files = Files::one_a_turn},
        [](Table& table) { table.each_record(TBMF::by_code, tills); });
}

}

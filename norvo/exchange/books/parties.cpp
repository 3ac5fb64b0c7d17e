// Customers and suppliers; their addresses and contacts, gathered meanwhile.
#include "kt4/base/format.h"
#include "kt4/base/text.h"
#include "norvo/exchange/books/tables.h"
#include "norvo/session/program_options.h"
#include "records/DBCF.h"

namespace norvo::books {

using Party = RecordView<DBCF::Stored>;

// Sends out the cards of customers and suppliers as one table, then their addresses and contacts
// as two more. While dump_DBCF walks the cards, gather_from_party notes in run.gathered, by code
// and company only, which addresses and contact a card holds. dump_INDIRIZZI and dump_CONTATTI
// later walk those notes and find the cards again by code, so dump_DBCF has to run before them on
// the same Export. A code that starts with 'C' makes a customer, any other a supplier.
static bool is_customer(const Party& party)
{
    return party.characters(DBCF::CFCD).starts_with('C');
}

// The reseller keeps persons at his customers as cards of their own, "C#…", with their data where others have
// a further address.
static bool is_contact(const Party& party)
{
    // Without the reseller's option a code such as "C#0012" is an ordinary customer's. With it the
    // card is a contact, yet is_customer still holds for it.
    return is_on(program_option::reseller) && party.characters(DBCF::CFCD).starts_with("C#");
}

// Cards number the regions from 1, the table from 0: 5 goes out as 4. Zero or less on the card
// means no region and goes out as 20.
static std::int32_t region_of(const Party& party)
{
    constexpr std::int32_t none = 20;
    return party[DBCF::CFRE] > 0 ? party[DBCF::CFRE] - 1 : none;
}

// Functions written for a bare record, as is_customer and region_of are, get party.source. A new
// column needs the 65 raised as well, or the array does not compile.
inline constexpr std::array<ExportColumn<DBCF::Stored>, 65> parties {{
    {"@numrec", count},
    {"Tipo", [](JsonRow& out, const auto& party) { out.dump_field_bin(is_customer(party.source) ? 1 : 2); }},
    {"Codice", DBCF::CFCD},
    {"RagioneSociale", two_lines(DBCF::CFDE, DBCF::CFDX)},
    {"Indirizzo", DBCF::CFin},
    {"Localita", DBCF::CFlo},
    {"CAP", DBCF::CFcp},
    {"Provincia", DBCF::CFpr},
    {"val_Regione", [](JsonRow& out, const auto& party) { out.dump_field_bin(region_of(party.source)); }},
    {"val_Nazione", country(DBCF::CFNA)},
    {"code_Zona", DBCF::CFZN},
    {"Telefono", DBCF::CFte},
    {"Fax", DBCF::CFfx},
    {"IndirizzoEmail", DBCF::CFEM},
    {"val_PersonaFisica", DBCF::CFPF},
    {"code_GruppoClienteFornitore", DBCF::CFgr},
    {"val_CodiceISO", eu_country(DBCF::CFCI)},
    {"PartitaIVA", DBCF::CFPI},
    {"CodiceFiscale", DBCF::CFcf},
    {"code_CondizionePagamento", DBCF::payment},
    {"code_Banca", DBCF::CFCB},
    {"ContoCorrente", DBCF::CFCC},
    {"code_Agente", DBCF::CFAG},
    {"code_AliquotaIVA", DBCF::CFai},
    {"code_Sconto", DBCF::discount_code},
    {"val_AddebitoSpese", DBCF::CFsp},
    {"val_RaggruppamentoDdT", DBCF::CFdt},
    {"code_Listino", list_number(DBCF::CFli)},
    {"code_Valuta", currency(DBCF::CFva)},
    {"SottRiepilogativo",
        [](JsonRow& out, const auto& party) {
            constexpr int accounts = 5;  // of customers, and as many of suppliers behind them
            // Suppliers' accounts stand at 6 to 10 and are brought back to 1 to 5, so a supplier's
            // 8 goes out as 3. What falls outside, such as 0, a customer's 7 or a supplier's 4 (4
            // - 5 = -1), goes out as 1.
            const int place = party[DBCF::summary] - (is_customer(party.source) ? 0 : accounts);
            out.dump_field_bin(place < 1 || place > accounts ? 1 : place);
        }},
    {"Note", DBCF::CFno},
    {"code_ClienteFornitore", DBCF::CFlk},
    {"code_SchedContCliente", DBCF::CFsk},
    {"val_AllegatiIVA", DBCF::CFal},
    {"code_Vettore", DBCF::CFve},
    {"code_CondizioneConsegna", DBCF::delivery_terms},
    {"val_AddebitoImballo", DBCF::CFim},
    {"SpeseTrasporto", DBCF::CFtr},
    {"val_Percipiente", DBCF::CFPE},
    {"RiferimentoInterno", DBCF::CFRI},
    {"ParolaChiave", DBCF::CFpc},
    {"val_AbilitaSitoInternet", DBCF::CFwb},
    {"CIN", DBCF::CFII},
    {"val_AbilitaRID", DBCF::CFrd},
    {"val_ModalitaTrasporto", less_one(DBCF::transport_mode)},
    {"CodiceAlternativo", DBCF::CFCA},
    {"NoteVettore", DBCF::CFnv},
    {"val_ModalitaInvio", less_one(DBCF::CFmi)},
    {"val_SoggettoPrivato", DBCF::CFPV},
    {"ControlloIBAN", DBCF::CFIC},
    {"RifAggiuntivo1", DBCF::CFr1},
    {"RifAggiuntivo2", DBCF::CFr2},
    {"RifAggiuntivo3", DBCF::CFR3},
    {"val_EsclusoOpIVARil", DBCF::CFE3},
    {"val_TipoContrOpIVARil", less_one(DBCF::CFTZ)},
    {"Cognome", DBCF::CFCM},
    {"Nome", DBCF::CFNM},
    {"val_Sesso", yes(DBCF::CFSE)},
    {"DataNascita", DBCF::CFDN},
    {"ComuneNascita", DBCF::CFCU},
    {"ProvinciaNascita", DBCF::CFPN},
    {"CodStatoEstero", DBCF::CFNS},
    {"CodUnivocoUfficio", DBCF::CFuu},
    {"code_Azienda", company},
    {"@notes", notes},
}};

inline constexpr std::array<ExportColumn<DBCF::Stored>, 2> party_in_companies {{
    {"code_BancaAzienda", DBCF::CFbz},
    {"code_Azienda", company_in_turn},
}};

// The two addresses are judged apart, each by its name line alone: with CF1a blank, a street in
// CF1c is not gathered. A contact's card keeps its own data in CF1a to CF1c, which without the
// test on contact would go out as an address too.
static void gather_from_party(Export& run, const Party& party)
{
    const auto has = [&](std::initializer_list<Text<DBCF::Stored>> fields) {
        return std::ranges::any_of(fields, [&](const auto& field) { return !party.blank(field); });
    };
    const std::string code(party.characters(DBCF::CFCD));
    const int company = static_cast<int>(run.company());
    const bool contact = is_contact(party);
    if (!contact && has({DBCF::CF1a}))
        run.gathered.addresses.add(code, {code, {}, Address::Kind::first, company});
    if (!contact && has({DBCF::CF2a}))
        run.gathered.addresses.add(code, {code, {}, Address::Kind::second, company});
    // One filled field is enough: an ordinary party with nothing but an e-mail in CFrm still gets
    // a contact.
    if (contact ? has({DBCF::CF1a, DBCF::CF1b, DBCF::CF1c}) : has({DBCF::CFrn, DBCF::CFrt, DBCF::CFrm}))
        run.gathered.contacts.add(code, {code, company});
}

void dump_DBCF(Export& run)
{
    run.table({.names = {"QX_ClientiFornitori", parties,
                   {{"@QX_DatiCliForAzienda", {"QX_DatiCliForAzienda", party_in_companies}}}},
                  .shown = "Clienti-Fornitori",
                  .companies = Companies::shared_once,
                  .breaks = Breaks::flat},
        [&](Table& table) {
            // The nested row is made from the party's own record, as a span of one, since CFbz is
            // on the same card.
            table.each_record(DBCF::by_code, [&](const auto& party) {
                gather_from_party(run, party);
                table.add(parties, party, [&](JsonRow& out) {
                    if (party.blank(DBCF::CFbz))
                        out.empty_rows();
                    else
                        out.rows(party_in_companies, std::span(&party, 1), on_lines_uncounted);
                });
            });
        });
}

// ---- Addresses

// Where a card has the lines of an address.
struct AddressLines {
    // These are fields, not their contents, so one set can read any card. All six have the same
    // type and are given by position: two of them swapped below would still compile.
    Text<DBCF::Stored> name, second_name, street, town, postcode, province;
};
static constexpr AddressLines main_address {
    DBCF::CFDE, DBCF::CFDX, DBCF::CFin, DBCF::CFlo, DBCF::CFcp, DBCF::CFpr};
static constexpr AddressLines first_address {
    DBCF::CF1a, DBCF::CF1b, DBCF::CF1c, DBCF::CF1d, DBCF::CF1p, DBCF::CF1r};
static constexpr AddressLines second_address {
    DBCF::CF2a, DBCF::CF2b, DBCF::CF2c, DBCF::CF2d, DBCF::CF2p, DBCF::CF2r};

// Plain fields among the columns, such as CFCD, are read from head, so the row stays the party's
// even where card is another customer's. The object that lines refers to has to outlive the row,
// as the three constants above do.
struct PlaceOfParty {
    Party head;
    Party card;  // that has the address: his own, or another customer's
    const AddressLines& lines;
    Address::Kind kind;
    int number;

    bool has_more() const { return is_on(program_option::reseller) && kind != Address::Kind::second; }
};

// The column names a member of AddressLines and the place brings the set: town with second_address
// reads CF2d from card.
template <Text<DBCF::Stored> AddressLines::*line>
static void address_line(JsonRow& out, const Exported<PlaceOfParty>& place)
{
    out.dump_field_string(place->card.characters(place->lines.*line));
}

// AddressLines has no region or country, so a first or second address goes out with those of the
// card's main one. Codice is the number from each_gathered in eight digits: 12 becomes 00000012.
inline constexpr std::array<ExportColumn<PlaceOfParty>, 14> addresses {{
    {"@numrec", count},
    {"code_ClienteFornitore", DBCF::CFCD},
    {"val_TipoIndirizzo",
        [](JsonRow& out, const auto& place) { out.dump_field_bin(static_cast<int>(place->kind)); }},
    {"Codice",
        [](JsonRow& out, const auto& place) { out.dump_field_string(formatted("%08d", place->number)); }},
    {"RagioneSociale",
        [](JsonRow& out, const auto& place) {
            out.dump_rag_soc_string(
                place->card.characters(place->lines.name), place->card.characters(place->lines.second_name));
        }},
    {"Indirizzo", address_line<&AddressLines::street>},
    {"Localita", address_line<&AddressLines::town>},
    {"CAP", address_line<&AddressLines::postcode>},
    {"Provincia", address_line<&AddressLines::province>},
    {"val_Regione", [](JsonRow& out, const auto& place) { out.dump_field_bin(region_of(place->card)); }},
    {"val_Nazione", of<&PlaceOfParty::card>(country(DBCF::CFNA))},
    {"RifAggiuntivo2",
        [](JsonRow& out, const auto& place) {
            out.dump_field_string(place->has_more() ? place->card.characters(DBCF::CFCA) : "");
        }},
    {"RifAggiuntivo3",
        [](JsonRow& out, const auto& place) {
            // Read from head, so this flag is the party's own, while CFCA above comes from the
            // card that has the address.
            out.dump_field_string(!place->has_more() ? "" : place[DBCF::CFwb] ? "SI" : "NO");
        }},
    {"code_Azienda", company},
}};

void dump_INDIRIZZI(Export& run)
{
    const auto party_of = [&](const std::string& code) { return run.find(DBCF::by_code(to_utf8(code))); };
    run.table({.names = {"QX_Indirizzi", addresses},
                  .shown = "Indirizzi",
                  .companies = Companies::shared_once,
                  .files = Files::one},
        [&](Table& table) {
            table.each_gathered(run.gathered.addresses, DBCF::code, [&](const Address& address, int number) {
                // gather_from_party adds first and second addresses only. One at another
                // customer's is passed over unless the run is shared, and the walk goes on with
                // the next.
                const bool elsewhere = address.kind == Address::Kind::another_customer;
                if (elsewhere && !run.is_shared())
                    return;
                const auto party = party_of(address.party);
                const auto card = elsewhere ? party_of(address.destination) : party;
                // For a first or second address both are the same record; at another customer's
                // either may be missing, and then there is no row.
                if (!party || !card)
                    return;
                // At another customer's, his first address goes before his main one: with CF1a
                // filled the lines are CF1a to CF1r, else CFDE to CFpr.
                const AddressLines& lines = address.kind == Address::Kind::second ? second_address
                    : elsewhere && card.blank(DBCF::CF1a)                         ? main_address
                                                                                  : first_address;
                table.add(addresses, PlaceOfParty {party, card, lines, address.kind, number});
            });
        });
}

// ---- Contacts

template <const auto& field, const auto& of_contact>
static void contact_line(JsonRow& out, const Exported<DBCF::Stored>& party)
{
    // On a contact's card the name is in CF1b and the phone in CFte, on any other in CFrn and
    // CFrt.
    out.dump_field_string(party.characters(is_contact(party.source) ? of_contact : field));
}

template <const auto& of_contact>
static void line_of_contact(JsonRow& out, const Exported<DBCF::Stored>& party)
{
    out.dump_field_string(is_contact(party.source) ? party.characters(of_contact) : "");
}

// A card gives one contact at most, so its code serves for contact, party and address alike, and
// the row number is always 1.
inline constexpr std::array<ExportColumn<DBCF::Stored>, 11> contacts {{
    {"@numrec", count},
    {"Codice", DBCF::CFCD},
    {"code_ClienteFornitore", DBCF::CFCD},
    {"code_Indirizzo", DBCF::CFCD},
    {"Contatto", contact_line<DBCF::CFrn, DBCF::CF1b>},
    {"TelefonoContatto", contact_line<DBCF::CFrt, DBCF::CFte>},
    {"EmailContatto", DBCF::CFrm},
    {"RifAggiuntivo1", line_of_contact<DBCF::CF1a>},
    {"RifAggiuntivo2", line_of_contact<DBCF::CF1c>},
    {"NumeroRiga", constant<1>},
    {"code_Azienda", company},
}};

void dump_CONTATTI(Export& run)
{
    run.table({.names = {"QX_Contatti", contacts},
                  .shown = "Contatti",
                  .companies = Companies::shared_once,
                  .files = Files::one},
        [&](Table& table) {
            table.each_gathered(run.gathered.contacts, DBCF::code, [&](const PartyInCompany& contact, int) {
                if (const auto party = run.find(DBCF::by_code(to_utf8(contact.code))))
                    table.add(contacts, party);
            });
        });
}

}

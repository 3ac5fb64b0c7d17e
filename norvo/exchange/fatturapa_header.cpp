// The invoice's root, and who sends it to whom.
#include "common/exchange.h"
#include "common/lists.h"
#include "norvo/exchange/fatturapa.h"
#include "norvo/exchange/fixed_formats.h"
#include "norvo/exchange/plain_text.h"
#include "norvo/trade/nations.h"
#include "rules/tax_data.h"

namespace norvo::fatturapa {

using Company = RecordView<TBUT::Stored>;
using Customer = RecordView<DBCF::Stored>;

// These are the format's own limits: 80 for Denominazione, 60 each for Nome and Cognome.
static constexpr std::size_t longest_name = 80;
static constexpr std::size_t longest_part_of_name = 60;

static std::string country_of(Company company)
{
    // Used for the tax numbers and for the seat, so that the company has one country throughout
    // the file.
    return std::string(codiso_to_nazione(company[TBUT::UTci]));
}

static void write_tax_id(Writer& xml, const char* name, std::string_view country, std::string_view number)
{
    const auto element = xml.open(name);
    xml.code("IdPaese", country);
    xml.code("IdCodice", number);
}

// The format takes either Nome with Cognome or a Denominazione, not both; callers choose between
// this and write_firm.
static void write_person(Writer& xml, std::string_view first_name, std::string_view surname)
{
    const auto element = xml.open("Anagrafica");
    xml.words("Nome", first_name, longest_part_of_name);
    xml.words("Cognome", surname, longest_part_of_name);
}

static void write_firm(Writer& xml, std::string_view name)
{
    const auto element = xml.open("Anagrafica");
    xml.words("Denominazione", name, longest_name);
}

namespace {

// Filled by position, and all its members are strings: a town and a province that changed places
// would still compile.
struct Seat {
    std::string address;
    std::string postcode;
    std::string town;
    std::string province;
    std::string country;
};

}

static void write_seat(Writer& xml, const Seat& seat)
{
    const auto element = xml.open("Sede");
    xml.checked("Indirizzo", seat.address, lfef::address);
    xml.checked("CAP", seat.postcode, lfef::postcode);
    xml.checked("Comune", seat.town, lfef::town);
    xml.checked_if_any("Provincia", seat.province, lfef::province);
    xml.code("Nazione", seat.country);
}

static void write_transmission(Writer& xml, const InvoiceData& invoice, std::int32_t number, Version version)
{
    constexpr std::size_t longest_phone = 12;
    const Company company = invoice.company;
    const auto element = xml.open("DatiTrasmissione");
    // The company transmits its own invoices and is known here by UTcf, while IdFiscaleIVA further
    // down takes UTpi.
    write_tax_id(xml, "IdTrasmittente", country_of(company), company[TBUT::UTcf]);
    xml.text("ProgressivoInvio", bin2ediel_fmt(number, 10));
    // This must agree with the namespace and the attribute versione in write_root, which are
    // chosen by the same version.
    xml.text("FormatoTrasmissione", version == Version::v1_1 ? "SDI11" : "FPA12");
    // The office code is put down to the document; from the contacts on, doubts lead to the
    // company.
    xml.from_card(lfec::document);
    xml.checked("CodiceDestinatario", invoice.office_code, lfef::office_code);
    // Tested before the element is opened, as it would otherwise stand there empty. A fax doesn't
    // count, for it has no place in this block.
    if (company.blank(TBUT::UTte) && company.blank(TBUT::UTem))
        return;
    xml.from_card(lfec::company);
    const auto contacts = xml.open("ContattiTrasmittente");
    // Cut before it is checked: of 14 letters the first 12 are looked at and written.
    xml.checked_if_any("Telefono", first_letters(company[TBUT::UTte], longest_phone), lfef::phone);
    xml.checked_if_any("Email", company[TBUT::UTem], lfef::mail);
}

// ---- The company

static void write_identity(Writer& xml, Company company, Version version)
{
    const auto element = xml.open("DatiAnagrafici");
    write_tax_id(xml, "IdFiscaleIVA", country_of(company), company[TBUT::UTpi]);
    xml.checked("CodiceFiscale", company[TBUT::UTcf], lfef::tax_code);
    if (company[TBUT::UTPF])
        write_person(xml, company[TBUT::UTNM], company[TBUT::UTCG]);
    else
        write_firm(xml, company[TBUT::UTDE]);
    const std::string regime = get_code_regime_fiscale(company[TBUT::UTrg]);
    // RF03 is a doubt in the newer version only. It is written all the same, since a doubt warns
    // and doesn't stop the file.
    const bool is_abolished = regime == "RF03" && version == Version::v1_2;
    if (is_abolished)
        xml.doubt(lfef::regime, regime);
    xml.text("RegimeFiscale", regime);
}

static void write_register(Writer& xml, Company company)
{
    // An entry in the register needs both its office and its number; with one of them blank
    // nothing is written, the capital included.
    if (company.blank(TBUT::UTre) || company.blank(TBUT::UTra))
        return;
    const int form = company[TBUT::UTts];
    // Two tests, as capital and single member don't go together for every form: a cooperative
    // states its capital but gets no SocioUnico, a limited company has both, and a form outside
    // these four has neither.
    const bool may_have_one_member = form == ltso::joint_stock || form == ltso::limited;
    const auto element = xml.open("IscrizioneREA");
    xml.checked("Ufficio", company[TBUT::UTra], lfef::register_office);
    xml.code("NumeroREA", company[TBUT::UTre]);
    if (may_have_one_member || form == ltso::partnership_by_shares || form == ltso::cooperative)
        xml.amount("CapitaleSociale", company[TBUT::UTcs]);
    if (may_have_one_member)
        xml.text("SocioUnico", company[TBUT::UTsu] ? "SU" : "SM");
    xml.text("StatoLiquidazione", company[TBUT::UTsl] ? "LS" : "LN");
}

static void write_contacts(Writer& xml, Company company)
{
    // Any one of the three is enough to open the block; the test has to name each field written
    // below.
    if (company.blank(TBUT::UTte) && company.blank(TBUT::UTfx) && company.blank(TBUT::UTem))
        return;
    const auto element = xml.open("Contatti");
    xml.checked_if_any("Telefono", company[TBUT::UTte], lfef::phone);
    xml.checked_if_any("Fax", company[TBUT::UTfx], lfef::fax);
    xml.checked_if_any("Email", company[TBUT::UTem], lfef::mail);
}

static void write_seller(Writer& xml, const InvoiceData& invoice, Version version)
{
    using namespace TBUT;
    constexpr std::size_t longest_reference = 20;
    const Company company = invoice.company;
    // write_transmission may have returned while the document was still the card, so it is set
    // anew here.
    xml.from_card(lfec::company);
    const auto element = xml.open("CedentePrestatore");
    write_identity(xml, company, version);
    write_seat(xml, {company[UTin], company[UTcp], company[UTlo], company[UTpr], country_of(company)});
    write_register(xml, company);
    write_contacts(xml, company);
    // The text after the mark *RA* in the document's contact, of which the first 20 letters are
    // kept.
    xml.code("RiferimentoAmministrazione",
        first_letters(text_after_mark(invoice.head[DBDF::contact], "*RA*"), longest_reference));
}

// ---- The customer

static std::string both_name_lines(Customer customer)
{
    const std::string first = customer[DBCF::CFDE];
    // The first line is filled up to its full field and one space more, so the second begins at a
    // fixed place: with a field of 35 and a name of 30 letters, six spaces follow. The count is
    // unsigned, so a first line longer than its field would make it wrap.
    return first + std::string(DBCF::CFDE.length + 1 - count_letters(first), ' ') + customer[DBCF::CFDX];
}

static void write_identity(Writer& xml, Customer customer)
{
    const auto element = xml.open("DatiAnagrafici");
    const std::string country = country_code(customer);
    // Without a VAT number the whole IdFiscaleIVA is left out, and the customer is known by
    // CodiceFiscale. With one, the country goes to IdPaese and is taken off the number, so that it
    // isn't told twice.
    if (has_vat_number(customer))  // typed on an invoice as on paper, it begins with the country's letters
        write_tax_id(xml, "IdFiscaleIVA", country, number_without(country, customer[DBCF::CFPI]));
    xml.checked_if_any("CodiceFiscale", customer[DBCF::CFcf], lfef::tax_code);
    if (customer[DBCF::CFPF])
        write_person(xml, customer[DBCF::CFNM], customer[DBCF::CFCM]);
    else
        write_firm(xml, both_name_lines(customer));
}

static void write_buyer(Writer& xml, Customer customer)
{
    using namespace DBCF;
    // This card stays set after the header is done, until the body names another.
    xml.from_card(lfec::customer, customer[CFCD]);
    const auto element = xml.open("CessionarioCommittente");
    write_identity(xml, customer);
    write_seat(xml, {customer[CFin], customer[CFcp], customer[CFlo], customer[CFpr], country_code(customer)});
}

void write_header(Writer& xml, const InvoiceData& invoice, std::int32_t transmission, Version version)
{
    // Transmission, seller and buyer stand in the order the format prescribes.
    const auto element = xml.open("FatturaElettronicaHeader");
    write_transmission(xml, invoice, transmission, version);
    write_seller(xml, invoice, version);
    write_buyer(xml, invoice.customer);
}

// ---- The whole

static void write_root(Writer& xml, const InvoiceData& invoice, std::int32_t transmission, Version version)
{
    const bool older = version == Version::v1_1;
    // Attributes belong to the start of an element, so all of them come before write_header opens
    // the first child. The prefix p used in the root's name is bound by xmlns:p below.
    const auto root = xml.open("p:FatturaElettronica");
    xml.attribute("xmlns:ds", "http://www.w3.org/2000/09/xmldsig#");
    xml.attribute("xmlns:xsi", "http://www.w3.org/2001/XMLSchema-instance");
    xml.attribute("xmlns:p",
        older ? "http://www.fatturapa.gov.it/sdi/fatturapa/v1.1"
              : "http://ivaservizi.agenziaentrate.gov.it/docs/xsd/fatture/v1.2");
    xml.attribute("versione", older ? "1.1" : "FPA12");
    write_header(xml, invoice, transmission, version);
    write_body(xml, invoice, version);
}

Result build(const InvoiceData& invoice, std::int32_t transmission, Version version, Built& built)
{
    Writer xml;
    write_root(xml, invoice, transmission, version);
    // Taken over before finish, so the caller has the doubts even when finish fails. They don't
    // change the result: an invoice can succeed and still have some.
    built.doubts = xml.doubts;
    return xml.finish(built.xml);
}

}

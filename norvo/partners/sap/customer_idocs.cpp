/*
 * Collects the customers who appear on documents of the two calendar months before the current one
 * and writes an IDoc for each into one text file. vkm_dump_clienti checks the firm's settings,
 * picks the folder and opens the file; add_customers then scans the documents by date and hands
 * each customer it finds to xx_vkm_scrivi_clifo. That function builds the control record and three
 * segments (general, company and bank data) and appends their text. The file is committed after
 * the whole scan has succeeded, so a stop or a failed read leaves it uncommitted.
 */
#include "norvo/partners/sap/customer_idocs.h"

#include "common/partners-sap.h"
#include "common/partners.h"
#include "database/network/traffic.h"
#include "database/records.h"
#include "kt4/files/path.h"
#include "norvo/exchange/fixed_formats.h"
#include "norvo/partners/reports/report_lines.h"
#include "norvo/partners/sap/idoc.h"
#include "norvo/prints/job.h"
#include "norvo/session/alerts.h"
#include "norvo/session/session.h"
#include "records/DBBA.h"
#include "records/DBDF.h"
#include "rules/tax_data.h"

#include <set>

namespace norvo::sap {

// ---- The records

namespace general {
// Positions count from 0 and include the segment's name, which Idoc::segment puts into the first
// 30. The last column, 926 with 2 places, ends exactly at this length.
constexpr std::size_t length = 928;
constexpr Column code = letters(66, 7);
constexpr Column form_of_address = letters(76, 10);
constexpr Column first_zeros = letters(143, 7);
constexpr Column more_zeros = letters(150, 5);
constexpr Column zero = letters(163, 1);
constexpr Column group = letters(210, 4);
constexpr Column country = letters(216, 2);
constexpr Column name = letters(242, 40);
constexpr Column more_name = letters(282, 35);
constexpr Column mail = letters(347, 35);
constexpr Column town = letters(384, 35);
constexpr Column postcode = letters(474, 6);
constexpr Column province = letters(484, 2);
constexpr Column search_word = letters(499, 10);
constexpr Column language = letters(510, 1);
constexpr Column tax_code = letters(511, 16);
constexpr Column short_vat_number = letters(527, 11);
constexpr Column address = letters(540, 35);
constexpr Column telephone = letters(590, 16);
constexpr Column fax = letters(622, 31);
constexpr Column reference = letters(724, 6);
constexpr Column vat_country = letters(730, 2);
constexpr Column vat_number = letters(732, 12);
constexpr Column is_person = letters(846, 1);
constexpr Column spoken = letters(926, 2);
// A new column has to be entered in this list too, or the compiler doesn't check it.
static_assert(
    well_formed({code, form_of_address, first_zeros, more_zeros, zero, group, country, name, more_name, mail,
                    town, postcode, province, search_word, language, tax_code, short_vat_number, address,
                    telephone, fax, reference, vat_country, vat_number, is_person, spoken},
        length));
}

namespace company {
constexpr std::size_t length = 307;
constexpr Column code = letters(66, 6);
constexpr Column sorting = letters(74, 3);
constexpr Column account = letters(79, 10);
constexpr Column payment_kind = letters(118, 1);
constexpr Column payment = letters(130, 4);
static_assert(well_formed({code, sorting, account, payment_kind, payment}, length));
}

namespace bank {
constexpr std::size_t length = 483;
constexpr Column country = letters(66, 2);
constexpr Column group = digits(69, 5);
constexpr Column branch = digits(74, 5);
constexpr Column account = letters(84, 18);
constexpr Column check_digits = letters(102, 2);
constexpr Column name = letters(129, 40);
constexpr Column address = letters(189, 35);
constexpr Column town = letters(224, 35);
constexpr Column group_again = digits(273, 5);
constexpr Column branch_again = digits(278, 5);
static_assert(well_formed(
    {country, group, branch, account, check_digits, name, address, town, group_again, branch_again}, length));
}

using Customer = RecordView<DBCF::Stored>;

// The customer's code gets an "8" in front, so a code of six characters fills the seven places.
// The name goes in twice, in 40 places and again as a search word of 10.
static Line general_data(Customer customer)
{
    using namespace DBCF;
    const std::string_view country = codiso_to_nazione(customer[CFCI]);
    Line line = Idoc::segment("E2KNA1M", general::length);
    line.put(general::code, "8" + customer[CFCD])
        .put(general::form_of_address, "Spettabile")
        .put(general::first_zeros, "0000000")
        .put(general::more_zeros, "00000")
        .put(general::zero, "0")
        .put(general::group, "Z008")
        .put(general::country, country)
        .put(general::name, customer[CFDE])
        .put(general::more_name, customer[CFDX])
        .put(general::mail, customer[CFEM])
        .put(general::town, customer[CFlo])
        .put(general::postcode, customer[CFcp])
        .put(general::province, customer[CFpr])
        .put(general::search_word, customer[CFDE])
        .put(general::language, "I")
        .put(general::tax_code, customer[CFcf])
        .put(general::short_vat_number, customer[CFPI])
        .put(general::address, customer[CFin])
        .put(general::telephone, customer[CFte])
        .put(general::fax, customer[CFfx])
        .put(general::reference, customer[CFRI])
        .put(general::is_person, customer[CFPF] ? "X" : "")
        .put(general::spoken, "IT");
    // Country and number go together: without a VAT number both places stay blank, rather than
    // showing a country alone.
    if (!customer.blank(CFPI))
        line.put(general::vat_country, country).put(general::vat_number, customer[CFPI]);
    return line;
}

// The account is the customer's own number where his card has one, otherwise the usual account
// that the caller read from the settings.
static Line company_data(Customer customer, const std::string& usual_account)
{
    using namespace DBCF;
    // Kept in a variable because the payment kind is a single character without a terminator: the
    // view of length 1 below points into `terms`, which must still exist when the column is
    // filled.
    const PartnerTerms terms = vkm_fill_pagamento(std::string(customer[payment]));
    return Idoc::segment("E2KNB1M", company::length)
        .put(company::code, "ZIDOC8")
        .put(company::sorting, "002")
        .put(company::account, customer.blank(CFno) ? usual_account : std::string(customer[CFno]))
        .put(company::payment_kind, std::string_view(&terms.kind, 1))
        .put(company::payment, terms.code);
}

// Account and check digits come from the customer, everything else from the card of his bank.
// Without a bank code, or without a card for it, the segment still goes out with just those two,
// so each customer has all three segments.
static Line bank_data(Customer customer)
{
    using namespace DBCF;
    Line line = Idoc::segment("E2KNBKM", bank::length);
    line.put(bank::account, customer[CFCC]).put(bank::check_digits, customer[CFIC]);
    if (customer.blank(CFCB))
        return line;
    if (const auto card = find_record(DBBA::by_code(customer[CFCB])))
        line.put(bank::country, card[DBBA::BAPI])
            .put(bank::group, card[DBBA::BAAB])
            .put(bank::branch, card[DBBA::BACA])
            .put(bank::name, card[DBBA::BADE])
            .put(bank::address, card[DBBA::BAin])
            .put(bank::town, card[DBBA::BAlo])
            .put(bank::group_again, card[DBBA::BAAB])
            .put(bank::branch_again, card[DBBA::BACA]);
    return line;
}

// ---- Who bought in the two months before this one

static Result add_customers(OutFile& file, int& written)
{
    // On 15 May `last_month` runs from 1 to 30 April and `first` is 1 March, so the scan covers
    // March and April. Documents of the current month are left out.
    const Range<DayNumber> last_month = month_before(today());
    const DayNumber first = month_before(last_month.from).from;
    // Created before the lookups, because its result at the end tells whether one of them failed;
    // a customer who isn't found is simply passed over.
    const database::AnswerWatch answers;
    std::set<std::string> known;
    PleaseWait waiting(MGetString(text_id::VKCL), numinfile_from_status(DBDF::code), Waits::can_be_stopped);
    auto documents = scan_between(DBDF::by_date(first), DBDF::by_date(last_month.to));
    for (const auto& document : documents) {
        waiting.step();
        // The caller doesn't commit after this result, so what was written until now is dropped.
        if (waiting.stopped())
            return database::code::cancelled;
        const std::string code = document[DBDF::party];
        // Suppliers are sorted out before the set is touched. Insertion fails for a code that is
        // already there: with three documents of C00012, the first writes him and the other two
        // are skipped.
        if (!code.starts_with('C') || !known.insert(code).second)
            continue;
        if (const auto customer = find_record(DBCF::by_code(code))) {
            xx_vkm_scrivi_clifo(file, customer);
            ++written;
        }
    }
    // A failure of the scan itself goes first; otherwise the outcome of the other lookups counts.
    return documents.result().ok() ? Result(answers.result()) : documents.result();
}

}

// The constructor of Idoc has already written the control record when the first segment is added;
// general, company and bank data follow in this order.
void xx_vkm_scrivi_clifo(norvo::OutFile& file, RecordView<DBCF::Stored> customer)
{
    using namespace norvo::sap;
    if (!customer[DBCF::CFCD].starts_with('C'))
        return;
    // Read with value(), which doesn't gather what is missing: vkm_dump_clienti has asked for the
    // same three before the first customer.
    const norvo::FirmSettings agreed("sap");
    Idoc idoc({"DEBMAS06", "DEBMAS", "ZVKMCLI"}, {agreed.value("mittente"), agreed.value("porta")});
    idoc.add(general_data(customer));
    idoc.add(company_data(customer, agreed.value("conto")));
    idoc.add(bank_data(customer));
    file.write(idoc.text());
}

void vkm_dump_clienti()
{
    using namespace norvo;
    FirmSettings agreed("sap");
    const std::string name = agreed.needed("nome");
    // The values themselves aren't used here. Asking for them gathers the names of all that are
    // missing, so that the person gets them in one message, before a file is begun.
    for (const char* const value : {"mittente", "porta", "conto"})
        agreed.needed(value);
    const std::string not_written = MGetString(text_id::VKNO);
    if (!agreed.missing().empty())
        return ignore(
            tell_failure(refusal::firm_setting_missing, not_written + "\n" + agreed.missing()), "told");
    // Where there is no usable outgoing folder, the file goes beside the company's archive.
    std::string folder;
    if (!outgoing_folder(folder).ok())
        folder = FAResolveFileSpec(zrt_udp.company_file);
    // With "SUD" as the name, on 5 March 2024 this gives CLIENTI_SUD20240305.TXT; a second run on
    // that day has the same name.
    OutFile file(folder + safe_file_name("CLIENTI_" + name + Kt2DateToAAAAMMGG(today()) + ".TXT"));
    int written = 0;
    Result result = file.check_place();
    // Each step runs if the one before it succeeded, and `result` keeps the first failure for the
    // message below.
    if (result.ok())
        result = sap::add_customers(file, written);
    if (result.ok())
        result = file.commit();
    if (tell_failure(result, not_written).ok())
        say_outcome(MGetString(text_id::VKOK, {file.path(), std::to_string(written)}));
}

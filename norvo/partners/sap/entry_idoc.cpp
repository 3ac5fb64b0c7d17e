/*
 * Turns one journal entry into the text of a FIDCCP02 IDoc. vkm_scrivi_primanota reads the
 * settings and the stored entry, and builds an EntryIdoc, which works out the customers concerned,
 * the sales document behind the entry and the head office's accounts. Its write() then adds the
 * head, the customers' items and, for an invoice, the revenue and tax items and the tax segments,
 * all drawing on one running number. The text reaches the caller's string once the figures have
 * proved to fit and no database answer has failed. The table of accounts is shared by all entries
 * and read again when its file changes.
 */
#include "norvo/partners/sap/entry_idoc.h"

#include "common/partners.h"
#include "database/records.h"
#include "kt4/files/path.h"
#include "norvo/accounting/journal_entry.h"
#include "norvo/exchange/fixed_formats.h"
#include "norvo/partners/sap/idoc.h"
#include "norvo/sales/document.h"
#include "norvo/session/session.h"
#include "norvo/session/text_lines.h"
#include "norvo/session/unattended.h"
#include "records/DBCF.h"
#include "rules/settings.h"

#include <algorithm>

namespace norvo::sap {

using rules::Dec;

// ---- The records

namespace head {
constexpr std::size_t length = 524;
constexpr Column company = letters(63, 6);
constexpr Column number = digits(69, 10);
constexpr Column kind = letters(83, 2);
constexpr Column date = digits(85, 8);
constexpr Column posted_on = digits(93, 8);
constexpr Column no_date = letters(103, 8);
constexpr Column reference = digits(143, 16);
constexpr Column currency = letters(184, 3);
constexpr Column transaction = letters(200, 4);
constexpr Column object = letters(204, 4);
constexpr Column own_currency = letters(233, 3);
static_assert(well_formed(
    {company, number, kind, date, posted_on, no_date, reference, currency, transaction, object, own_currency},
    length));
}

namespace item {  // of the customer, a revenue account or a VAT code
// Three kinds of item share this layout; item_of fills the columns they have in common, and each
// writer adds its own.
constexpr std::size_t length = 1045;
constexpr Column number = digits(63, 3);
constexpr Column posting_key = letters(93, 2);
constexpr Column account_kind = letters(95, 1);
constexpr Column side = letters(96, 1);
constexpr Column vat_code = letters(105, 2);
constexpr Column amount = digits(107, 15);
constexpr Column own_amount = digits(152, 15);
constexpr Column taxable = digits(202, 15);
constexpr Column own_taxable = digits(217, 15);
constexpr Column tax_kind = letters(232, 1);
constexpr Column transaction = letters(233, 3);
constexpr Column area = letters(345, 4);
constexpr Column fixed_code = letters(352, 10);
constexpr Column our_account = letters(362, 9);
constexpr Column is_customers = letters(435, 1);
constexpr Column customer = letters(448, 10);
// The same ten places as `customer`, which is why it is left out of the check below. An item fills
// one or the other: write_customer the first, write_revenue this one.
constexpr Column account = digits(448, 10);
static_assert(
    well_formed({number, posting_key, account_kind, side, vat_code, amount, own_amount, taxable, own_taxable,
                    tax_kind, transaction, area, fixed_code, our_account, is_customers, customer},
        length));
}

namespace customer {
constexpr std::size_t length = 558;
constexpr Column kind = letters(94, 1);
constexpr Column code = letters(95, 6);
constexpr Column due = digits(114, 8);
constexpr Column payment = letters(122, 4);
constexpr Column total = digits(155, 15);
constexpr Column payment_kind = letters(200, 1);
constexpr Column reference = digits(343, 30);
static_assert(well_formed({kind, code, due, payment, total, payment_kind, reference}, length));
}

namespace tax {
constexpr std::size_t length = 426;
constexpr Column number = digits(63, 3);
constexpr Column vat_code = letters(66, 2);
constexpr Column account = letters(68, 10);
constexpr Column side = letters(81, 1);
constexpr Column taxable = digits(82, 17);
constexpr Column own_taxable = digits(99, 17);
constexpr Column vat = digits(116, 15);
constexpr Column own_vat = digits(131, 15);
constexpr Column transaction = letters(146, 3);
constexpr Column condition = letters(264, 4);
constexpr Column no_date = letters(268, 8);
constexpr Column no_other_date = letters(339, 8);
constexpr Column no_time = letters(417, 6);
static_assert(well_formed({number, vat_code, account, side, taxable, own_taxable, vat, own_vat, transaction,
                              condition, no_date, no_other_date, no_time},
    length));
}

// ---- The head office's accounts

void PartnerAccounts::vkm_open_corrispondenza_pdc()
{
    constexpr std::size_t width = 10;
    const std::string now = FAResolveFileSpec(zrt_udp.company_file) + "corrispondenza_pdc.txt";
    // With an error code the call doesn't throw for a file that isn't there; the code then tells
    // the two cases apart.
    std::error_code missing;
    const auto written = std::filesystem::last_write_time(as_on_disk(now), missing);
    // The path counts as well as the time, since another company may have been opened meanwhile. A
    // file that was missing is tried again at each call.
    if (!missing && now == path && written == changed)
        return;
    path = now;
    // Empty for a missing file. An empty value equals no time, so the file is read as soon as it
    // appears.
    changed = missing ? std::nullopt : std::optional(written);
    // Pairs that were taken out of the file, or that belong to another company, must not survive
    // the new reading.
    accounts.clear();
    TextLines lines(path);
    while (const std::string* const line = lines.next()) {
        // Each call takes one field off the front of `rest`, so our account has to be read before
        // theirs.
        std::string_view rest = *line;
        const std::string account = next_field_within(rest, width);
        // A line without a second field gives no pair. Where an account comes twice, the first
        // line counts, as emplace doesn't replace.
        if (const std::string theirs = next_field_within(rest, width); !theirs.empty())
            accounts.emplace(account, theirs);
    }
    if (!lines.result().ok())
        Kt2Err(lines.result(), id("vkm_"), path, 0);
}

// An account without a pair gives nullopt, and write_revenue then leaves the column blank.
std::optional<std::string> PartnerAccounts::vkm_get_corrispondenza_pdc(const std::string& account) const
{
    const auto found = accounts.find(account);
    return found == accounts.end() ? std::nullopt : std::optional(found->second);
}

// ---- One entry

namespace {

struct Agreed {
    // The settings come in as one object, so that all the needed() calls below note what they lack
    // in the same place.
    explicit Agreed(FirmSettings sap = FirmSettings("sap"))
        : partners {sap.needed("mittente"), sap.needed("porta")}
        , customer(sap.needed("cliente"))
        , revenue_code(sap.needed("ricavi"))
        , vat_account(sap.needed("iva"))
        , missing(sap.missing())
    {
    }

    const IdocPartners partners;
    const std::string customer;  // who has no number of his own there
    const std::string revenue_code;
    const std::string vat_account;
    // Has to stay the last member: members are initialised in the order of their declaration, and
    // the list is complete once the others have been asked for.
    const std::string missing;
};

// The sum of an invoice's VAT rows that have the same code.
struct TaxedAt {
    std::string code;
    Dec taxable;
    Dec vat;
};

// What an entry does to the account of one customer.
struct OnAccount {
    // Empty where the entry concerns no party; write_customer then falls back on the agreed
    // customer number.
    std::string party;
    bool is_debit;
    // May be negative for an invoice's total. The side is already settled in `is_debit`, and
    // figure() drops the sign.
    Dec amount;
};

// Used once: construct, write(), ask is_sound(), then take the text from `idoc`. It keeps
// references to the entry and the settings, which must outlive it.
class EntryIdoc {
public:
    EntryIdoc(const JournalEntry& entry, ConstBytes document, const Agreed& agreed);
    void write();
    bool is_sound() const { return idoc.is_sound() && figures_fit; }

    Idoc idoc;

private:
    struct Posting {
        std::string_view key, side;
    };
    Posting of_row(const Dec& amount) const;
    std::string figure(const Dec& amount);

    Line item_of(const Posting& posting, std::string_view account_kind, const Dec& amount);
    void write_head();
    void write_customer(const OnAccount& posted);
    void write_revenue(const VatRow& row);
    void write_tax(const TaxedAt& taxed);
    void write_tax_segment(const TaxedAt& taxed);

    const JournalEntry& entry;
    const Agreed& agreed;
    // Declared before `document`, whose initialisation reads the first customer from here.
    const std::vector<OnAccount> customers;  // at least one
    const Record<DBDF::Stored> document;     // blank where there is none
    const PartnerAccounts& accounts;
    int items = 0;
    // Once false it stays so, and the whole entry is refused.
    bool figures_fit = true;
};

}

// An amount against the entry's sense, as a discount's row, is booked on the other side.
static bool is_debit_of_customer(const JournalEntry& entry, const Dec& amount)
{
    // True for a sale's invoice and for a purchase's credit note, false for the other two. On a
    // sale's invoice, a row of 100 debits the customer and a discount of -10 credits him; on its
    // credit note both turn round.
    const bool debits = entry.head[DBPN::sale] != entry.head[DBPN::credit_note];
    return debits != (amount.sign() < 0);
}

// Adds up by party and side, so one who is both debited and credited gets two postings rather than
// a balance. They stay in the order of their first row, which decides whose document is looked up.
static void add_to(
    std::vector<OnAccount>& accounts, const std::string& party, bool is_debit, const Dec& amount)
{
    const auto known = std::ranges::find_if(accounts,
        [&](const OnAccount& posted) { return posted.party == party && posted.is_debit == is_debit; });
    if (known == accounts.end())
        accounts.push_back({party, is_debit, amount});
    else
        known->amount = known->amount + amount;
}

// An entry that isn't general has one customer, with taxable amounts and VAT as his total. In a
// general one each row may name a party on either side. A negative amount changes sides: a credit
// of -50 becomes a debit of 50.
static std::vector<OnAccount> customers_of(const JournalEntry& entry)
{
    if (entry.head[DBPN::type] != DBPN::general) {
        const Dec total = taxable_of(entry) + vat_of(entry);
        return {{entry.party, is_debit_of_customer(entry, total), total}};
    }
    std::vector<OnAccount> customers;
    Dec total;  // both sides have the same
    for (const GeneralRow& row : entry.rows) {
        if (database::is_party(row.debit_account))
            add_to(customers, row.debit_account, row.debit.sign() >= 0, row.debit.absolute());
        if (database::is_party(row.credit_account))
            add_to(customers, row.credit_account, row.credit.sign() < 0, row.credit.absolute());
        if (!row.debit_account.starts_with(database::other_rows))
            total = total + row.debit;
    }
    // Keeps the promise of at least one customer, on which the constructor relies. The entry's
    // total stands in, on the credit side, with no party.
    if (customers.empty())
        customers.push_back({{}, false, total});
    return customers;
}

// Numbers come again in other years and series, and a delivery note may have the same one.
static Record<DBDF::Stored> document_of(const JournalEntry& entry, const std::string& party)
{
    // The date narrows the scan; party, number and a kind that is posted to the ledger must then
    // all agree, and the first match is taken. Otherwise the blank record goes back, which
    // write_customer knows by its internal number 0.
    if (!party.empty())
        for (const auto& document : scan(DBDF::by_date(database::document_date_of(entry.head))))
            if (document[DBDF::party] == party && reference_of(document) == entry.head[DBPN::document]
                && is_posted_to_the_ledger(kind_of(document)))
                return document;
    return {};
}

namespace {

struct DocumentKindInSap {
    std::string_view type, kind;
};

}

// Null for any other type, and the head's kind is then left blank. The table is static, so the
// pointer stays valid.
static const DocumentKindInSap* kind_in_sap(DocumentHead document)
{
    static constexpr DocumentKindInSap kinds[] = {{"02", "CA"}, {"03", "CB"}, {"06", "CC"}};
    const auto found = std::ranges::find(kinds, std::string(document[DBDF::type]), &DocumentKindInSap::type);
    return found == std::end(kinds) ? nullptr : &*found;
}

// One table for the whole program. Each new entry passes here and so notices a changed file, while
// an unchanged one isn't read again.
static const PartnerAccounts& accounts_of_partner()
{
    static PartnerAccounts accounts;
    accounts.vkm_open_corrispondenza_pdc();
    return accounts;
}

// A document handed over is taken as it is; otherwise it is looked up for the first customer
// alone, even where a general entry has several.
EntryIdoc::EntryIdoc(const JournalEntry& entry, ConstBytes document, const Agreed& agreed)
    : idoc({"FIDCCP02", "FIDCC2", "ZVKMFAT"}, agreed.partners)
    , entry(entry)
    , agreed(agreed)
    , customers(customers_of(entry))
    , document(
          document.empty() ? document_of(entry, customers.front().party) : Record<DBDF::Stored>(document))
    , accounts(accounts_of_partner())
{
}

// Revenue and tax stand opposite the customer: where he is debited (01, S) the row is credited
// (50, H), and where he is credited (11, H) it is debited (40, S).
EntryIdoc::Posting EntryIdoc::of_row(const Dec& amount) const
{
    return is_debit_of_customer(entry, amount) ? Posting {"50", "H"} : Posting {"40", "S"};
}

// As a text, which would be cut where it has no room.
std::string EntryIdoc::figure(const Dec& amount)
{
    std::string digits = fixed_to_puntostr(amount.absolute().at(rules::settings().account_decimals()));
    // The narrowest column that takes a figure has the 15 places of item::amount, so this one test
    // serves them all. A text of 16 characters makes the entry unsound.
    figures_fit = figures_fit && digits.size() <= item::amount.width;
    return digits;
}

void EntryIdoc::write_head()
{
    const DocumentKindInSap* const kind = kind_in_sap(document);
    const std::string number = entry.head[DBPN::document];
    const DayNumber date = database::document_date_of(entry.head);
    idoc.add(Idoc::segment("E2FIKPF", head::length)
                 .put(head::company, "ZIDOC8")
                 .put(head::number, number)
                 .put(head::kind, kind ? kind->kind : "")
                 .put_day(head::date, date)
                 .put_day(head::posted_on, date)
                 .put(head::no_date, "00000000")
                 .put(head::reference, number)
                 .put(head::currency, "EUR")  // of the books, whose amounts follow
                 .put(head::transaction, "RFBU")
                 .put(head::object, "BKPF")
                 .put(head::own_currency, "EUR"));
}

// Counts the item as it makes it, so numbers follow the order of the calls, beginning at 1. The
// caller adds its own columns and hands the line to the IDoc.
Line EntryIdoc::item_of(const Posting& posting, std::string_view account_kind, const Dec& amount)
{
    return Idoc::segment("E2FISEG", item::length)
        .put(item::number, ++items)
        .put(item::posting_key, posting.key)
        .put(item::account_kind, account_kind)
        .put(item::side, posting.side)
        .put(item::amount, figure(amount))
        .put(item::own_amount, figure(amount))
        .put(item::area, "GIGR");
}

// Two segments for each customer: the item with his number at the head office, or the agreed one
// if his card has none, and the details with our code and the payment.
void EntryIdoc::write_customer(const OnAccount& posted)
{
    const std::string own_number = find_record(DBCF::by_code(posted.party))[DBCF::CFno];
    idoc.add(item_of(posted.is_debit ? Posting {"01", "S"} : Posting {"11", "H"}, "D", posted.amount)
                 .put(item::is_customers, "X")
                 .put(item::customer, own_number.empty() ? agreed.customer : own_number));
    // In an entry with several customers the document belongs to one of them; the others must not
    // get its due date and terms.
    const bool has_document = document[DBDF::internal_number] != 0 && document[DBDF::party] == posted.party;
    Line line = Idoc::segment("E2FINBU", customer::length);
    line.put(customer::kind, "8")
        .put(customer::code, posted.party)
        .put(customer::total, figure(posted.amount))
        .put(customer::reference, std::string(entry.head[DBPN::document]));
    if (has_document) {
        const PartnerTerms terms = vkm_fill_pagamento(std::string(document[DBDF::payment]));
        // Of the instalments, the first gives the due date.
        line.put_day(customer::due, document[DBDF::instalment[0]][DBDF::Instalment::date])
            .put(customer::payment, terms.code)
            .put(customer::payment_kind, std::string_view(&terms.kind, 1));
    }
    idoc.add(line);
}

void EntryIdoc::write_revenue(const VatRow& row)
{
    Line line = item_of(of_row(row.taxable), "S", row.taxable);
    // A copy, because the dots go from the printed form alone: "70.01.005" is sent as "P7001005",
    // while the lookup below needs the account as the entry has it.
    std::string account = row.account;
    std::erase(account, '.');
    line.put(item::vat_code, vkm_fill_codice_iva(row.vat_code))
        .put(item::fixed_code, agreed.revenue_code)
        .put(item::our_account, "P" + account);
    if (const auto partners = accounts.vkm_get_corrispondenza_pdc(row.account))
        line.put(item::account, *partners);
    idoc.add(line);
}

// The side follows the taxable amount, not the VAT: where the VAT is zero it has no sign, and a
// discount would land on the wrong side. write_tax_segment does the same, so the two agree.
void EntryIdoc::write_tax(const TaxedAt& taxed)
{
    idoc.add(item_of(of_row(taxed.taxable), "S", taxed.vat)
                 .put(item::vat_code, vkm_fill_codice_iva(taxed.code))
                 .put(item::taxable, figure(taxed.taxable))
                 .put(item::own_taxable, figure(taxed.taxable))
                 .put(item::tax_kind, "A")
                 .put(item::transaction, "MWS"));
}

// Repeats the amounts of the tax item in a segment of their own, together with the agreed VAT
// account.
void EntryIdoc::write_tax_segment(const TaxedAt& taxed)
{
    idoc.add(Idoc::segment("E2FISET", tax::length)
                 .put(tax::number, ++items)
                 .put(tax::vat_code, vkm_fill_codice_iva(taxed.code))
                 .put(tax::account, agreed.vat_account)
                 .put(tax::side, of_row(taxed.taxable).side)
                 .put(tax::taxable, figure(taxed.taxable))
                 .put(tax::own_taxable, figure(taxed.taxable))
                 .put(tax::vat, figure(taxed.vat))
                 .put(tax::own_vat, figure(taxed.vat))
                 .put(tax::transaction, "MWS")
                 .put(tax::condition, "MWAI")
                 .put(tax::no_date, "00000000")
                 .put(tax::no_other_date, "00000000")
                 .put(tax::no_time, "000000"));
}

// Segments of the taxes go on counting behind the items.
void EntryIdoc::write()
{
    // With one customer and two rows at the same VAT code, the customer is number 1, the revenue
    // items 2 and 3, the tax item 4 and the tax segment 5.
    write_head();
    for (const OnAccount& posted : customers)
        write_customer(posted);
    // Other entries end with their customers' items.
    if (entry.head[DBPN::type] != DBPN::invoice)
        return;
    std::vector<TaxedAt> taxes;
    for (const VatRow& row : entry.vat_rows) {
        auto taxed = std::ranges::find(taxes, row.vat_code, &TaxedAt::code);
        // Inserting may move the vector's contents, so the iterator is taken anew from insert().
        // The new sum starts at zero.
        if (taxed == taxes.end())
            taxed = taxes.insert(taxed, {row.vat_code, {}, {}});
        // Rows of 100 and -10 at one code give a single taxable amount of 90, while each keeps its
        // own revenue item.
        taxed->taxable = taxed->taxable + row.taxable;
        taxed->vat = taxed->vat + row.vat;
        write_revenue(row);
    }
    // The sums are complete only after the loop. Two passes put all tax items before the first tax
    // segment.
    for (const TaxedAt& taxed : taxes)
        write_tax(taxed);
    for (const TaxedAt& taxed : taxes)
        write_tax_segment(taxed);
}

}

// For the code "10" the setting "iva.10" is looked up. Where it is missing, "20" still gives "V2"
// and any other code two blanks; the entry isn't refused for it.
std::string vkm_fill_codice_iva(std::string_view vat_code)
{
    const std::string agreed = norvo::FirmSettings("sap").value("iva." + std::string(vat_code));
    return !agreed.empty() ? agreed : vat_code == "20" ? "V2" : "  ";
}

Result vkm_scrivi_primanota(const database::StoredEntry& stored, ConstBytes document, std::string& file)
{
    using namespace norvo;
    const Unattended nobody;  // no alert: the invoice that it comes from may just be being confirmed
    const sap::Agreed agreed;
    if (!agreed.missing.empty()) {
        Kt2Err(refusal::firm_setting_missing, id("vkm_"), agreed.missing, 0);
        return refusal::firm_setting_missing;
    }
    // Has to exist before the entry is read and the writer made, as the writer's constructor and
    // write() both search the archive.
    const database::AnswerWatch answers;
    const JournalEntry entry = from_stored(stored);
    sap::EntryIdoc writer(entry, document, agreed);
    writer.write();
    if (!writer.is_sound())
        return refusal::figure_too_long;
    // A result counts as true when it is a failure. The text is added in one piece and after all
    // checks, so a refused entry leaves the caller's string as it was.
    if (!answers.result())
        file += writer.idoc.text();
    return answers.result();
}

Result vkm_scrivi_primanota(norvo::Card& entry, ConstBytes document, std::string& file)
{
    const auto head = entry.bytes();
    const auto rows = entry.all_rows();
    // Head and rows are copied into a stored entry that lives until the call returns, so both ways
    // share the same checks.
    return vkm_scrivi_primanota(
        database::StoredEntry({{head.begin(), head.end()}, {rows.begin(), rows.end()}}), document, file);
}

/*
 * Turns the orders of an EDI file into customer orders and journals whatever differs from the
 * firm's own data. import_orders reads and parses the file; take_all reads the shared Sources once
 * and gives each order an OrderTaker of its own. take() finds the parties, the class and a twin,
 * fills a draft row by row, checks the totals and writes the draft last. Differences in prices and
 * totals only reach the journal, while unreadable records, a missing customer or place, too many
 * rows or none at all refuse the order.
 */
#include "norvo/partners/edi/order_import.h"

#include "common/errors-sales.h"
#include "common/partners.h"
#include "database/network/traffic.h"
#include "database/records.h"
#include "database/shared_keys.h"
#include "kt4/base/format.h"
#include "kt4/base/text.h"
#include "kt4/files/path.h"
#include "norvo/exchange/plain_text.h"
#include "norvo/orders/jobs/customer_order_writer.h"
#include "norvo/partners/edi/customer_table.h"
#include "norvo/partners/edi/levies.h"
#include "norvo/partners/edi/order_file.h"
#include "norvo/partners/edi/settings.h"
#include "norvo/partners/file_import.h"
#include "norvo/partners/references.h"
#include "norvo/prints/job.h"
#include "norvo/session/alerts.h"
#include "norvo/session/company_records.h"
#include "norvo/trade/discount_classes.h"
#include "norvo/trade/letter.h"
#include "norvo/trade/numbering.h"
#include "norvo/trade/sale_prices.h"
#include "norvo/trade/trade_head.h"
#include "records/DBCS.h"
#include "records/DBMG.h"
#include "rules/article_prices.h"

namespace norvo::edi {

using rules::Dec;
using rules::LireEuro;

// Measured on the rows of the draft, so the rows added for levies count as well.
static constexpr std::size_t most_rows = 100;

// As the journal has always numbered them.
static constexpr std::int32_t customer_missing = -998;
static constexpr std::int32_t place_missing = -1234;

// The two numbers kept for the journal are turned into refusal codes before they are put into
// words; other codes pass unchanged.
static std::string why_refused(Result refused)
{
    const std::int32_t code = refused == customer_missing ? refusal::order_without_customer
        : refused == place_missing                        ? refusal::order_without_place
                                                          : refused.code;
    return failure_in_words(code);
}

static Dec as_unit_price(const Dec& price)
{
    return price.at(rules::settings().euro_price_decimals);
}

// Prices of the file keep the decimals that it gives them.
static std::string as_given(const Dec& price)
{
    // With two decimals set, 12.5 is shown as 12.50, but 12.345 stays as it is, because rounding
    // would hide what the file says.
    const Dec rounded = as_unit_price(price);
    return (rounded == price ? rounded : price).text();
}

static bool differenza_maggiore_un_cent(const Dec& a, const Dec& b)
{
    // Strictly more than 0.01: 10.00 against 10.01 passes, 10.00 against 10.02 is reported.
    return (a - b).absolute().compare(Dec(1, 2)) > 0;
}

// ---- Articles

// A master stands for those that are associated with it. Kits are ordered by their own code alone.
static Found<DBMG::Stored> find_ordered(const OrderedArticle& row)
{
    constexpr std::size_t code_length = DBMG::MGCD.length;
    const auto with_zero = [](const std::string& code) {
        // A barcode of 12 digits is the same as one of 13 with a zero in front. Codes of other
        // lengths give an empty text, which the loop below skips.
        constexpr std::size_t short_barcode = 12;
        return code.size() == short_barcode ? "0" + code : "";
    };
    // The article's own code comes first. The barcodes and alternative codes are tried only while
    // nothing is found or the card found is deleted, the customer's `code` before `other_code`.
    auto found = find_record(as_on_file(DBMG::by_code, row.code.substr(0, code_length)));
    for (const std::string& code : {row.code, with_zero(row.code), row.other_code, with_zero(row.other_code)})
        for (const auto& key : {DBMG::by_barcode, DBMG::by_alternative_code}) {
            if (code.empty() || (found && !found[any_card::deleted]))
                continue;
            const auto named = find_in_use(as_on_file(key, code.substr(0, code_length)));
            // A deleted card is accepted only if there is nothing yet; it doesn't replace one
            // already found. Kits are passed over here, so only their own code reaches them.
            if (named && named[DBMG::kind] != DBMG::kit && !(found && named[any_card::deleted]))
                found = named;
        }
    // If the leader isn't on file, the result is empty and the row counts as lost.
    if (found && found[DBMG::kind] == DBMG::associated)
        found = find_record(DBMG::by_code(found[DBMG::leader]));
    return found;
}

// ---- One order

namespace {

// Read once for the file and shared by its orders; an OrderTaker only refers to it.
struct Sources {
    CustomerReferences customers;
    CustomerTable checks;
    std::string own_code;
    std::string own_vat_number;
    std::string type;
};

// Serves one order and one call of take(): quantities, parcels and lost rows add up in its members
// and aren't reset. It holds references, so the order, the sources and the journal must outlive
// it.
class OrderTaker {
public:
    OrderTaker(const ReceivedOrder& order, const Sources& sources, PartnerJournal& journal)
        : order(order)
        , sources(sources)
        , journal(journal)
    {
    }

    Result take();
    bool is_too_long() const { return too_long; }
    bool is_to_check() const { return to_check; }

private:
    template <class... Arguments> void note(int record, std::string_view format, const Arguments&... values)
    {
        journal.add(formatted("num. rec %d - ", record) + formatted(format, values...));
    }

    void name_deleted(int record, const auto& card)
    {
        // A deleted card doesn't refuse the order; it is named in the journal and the order is
        // marked to be checked.
        const std::string deleted = deletion_in_words(card);
        if (deleted.empty())
            return;
        to_check = true;
        note(record, "%s", deleted);
    }

    void name_recipient();  // who isn't the firm
    void find_parties();
    void find_party(const OrderedParty& party);
    void find_place(const OrderedParty& party);
    void find_class();
    void take_row(CustomerOrderDraft& draft, const OrderedArticle& row);
    void name_rounded(Code text, const OrderedArticle& row, const Dec& given, const Dec& taken);
    std::optional<Dec> class_price_of(const std::string& article) const;
    Dec net_price(const OrderedArticle& row, const Dec& levy) const;
    void controlli_finali_prezzi(const OrderedArticle& row, RecordView<DBMG::Stored> card,
        const std::optional<Dec>& class_price, const Dec& levy);
    void check_totals();
    void name_twin(std::string_view customer);
    Result write(CustomerOrderDraft& draft);

    const ReceivedOrder& order;
    const Sources& sources;
    PartnerJournal& journal;

    std::optional<Record<DBCF::Stored>> invoicee;
    std::optional<Record<DBCF::Stored>> buyer;
    std::optional<Record<DBCF::Stored>> place;
    std::string buyer_code;
    std::string class_customer;
    std::int32_t price_list = 0;
    bool levy_in_base_price = false;
    bool levy_in_row_price = false;
    Dec found_quantity;
    int parcels = 0;
    int lost_rows = 0;  // without an article on file, or without a quantity
    bool to_check = false;
    bool too_long = false;
};

}

// Customers have a card for each of their parts; the one that is invoiced is marked.
void OrderTaker::find_party(const OrderedParty& party)
{
    constexpr std::string_view mark = "NAI";
    const bool invoices = party.role == OrderedParty::Role::invoicee;
    // Kept even if the buyer's card isn't found, because find_place looks for the place under this
    // code.
    if (!invoices)
        buyer_code = party.code;
    Record<DBCF::Stored> card;
    const char* const named = invoices ? "NAI" : "NAB";
    Result found = 0;
    // With any other kind of code nothing is looked up, `found` stays 0 and the party is left
    // unset without a note.
    if (party.code_kind == "14") {
        found = sources.customers.get_cfdata_from_cfri_cfca(party.code, mark, card);
        if (found <= 0)
            note(party.record,
                invoices ? "NAI - cod_fatt = %.13s (CFRI) - CLIENTE NON TROVATO - err = %d"
                         : "NAB - cod_buyer = %.13s (CFRI) - CLIENTE NON TROVATO - err = %d",
                party.code, found.code);
    } else if (party.code_kind == "VA") {
        found = sources.customers.get_cfdata_from_cfpi_cfca(party.code, mark, card);
        if (found <= 0)
            note(party.record, "%s - cod_fatt = %.13s (PIVA) - CLIENTE NON TROVATO - err = %d", named,
                party.code, found.code);
    }
    if (found > 0)
        (invoices ? invoicee : buyer) = card;
}

void OrderTaker::find_place(const OrderedParty& party)
{
    Record<DBCF::Stored> card;
    // Uses the code that the last NAB left in buyer_code, so the buyer has to come before the
    // place in the file.
    const Result found = sources.customers.get_cfdata_from_cfri_cfr3(buyer_code, party.code, card);
    if (found > 0)
        place = card;
    else
        note(party.record, "NAD - cod_cons = %.13s - DESTINO NON TROVATO - err = %d", party.code, found.code);
}

void OrderTaker::name_recipient()
{
    note(order.record, "BGM - id_edi_dest_1 = %.13s - GLN o P.IVA DESTIN. ERRATO", order.recipient);
    if (sources.own_code.empty())
        journal.add(MGetString(text_id::EDNM, {firm_settings_file()}));
}

void OrderTaker::find_parties()
{
    // The recipient may be the firm's own code or begin with its VAT number. Otherwise it is only
    // named in the journal, and the order goes on.
    if (order.recipient != sources.own_code
        && order.recipient.substr(0, sources.own_vat_number.size()) != sources.own_vat_number)
        name_recipient();
    // In the order of the file, as find_place needs the buyer's code. A further NAD is tried only
    // if none before it gave a place.
    for (const OrderedParty& party : order.parties) {
        if (party.role != OrderedParty::Role::place)
            find_party(party);
        else if (!place)
            find_place(party);
    }
}

// Whose prices count for the checks.
void OrderTaker::find_class()
{
    // Needs an invoicee; take() calls this only when there is one.
    const std::string customer = (*invoicee)[DBCF::CFCD];
    class_customer = customer;
    // An entry in the table can name another customer whose prices count for the checks, and its
    // next two fields say whether the levy is contained in the base price and in the row price.
    // Without an entry the customer stands for himself and both stay false.
    if (const auto agreed = sources.checks.find(utf8_to_capitals(customer)); agreed != sources.checks.end()) {
        class_customer = agreed->second.empty() ? "" : agreed->second.front();
        levy_in_base_price = is_yes(agreed->second, 1);
        levy_in_row_price = is_yes(agreed->second, 2);
    }
    Record<DBCS::Stored> of_group;
    const auto card = find_record(as_on_file(DBCF::by_code, class_customer));
    if (card)
        class_customer = card[DBCF::CFCD];
    price_list = card[DBCF::CFli];
    // The group is asked only if the customer has no classes of his own. When neither has any,
    // that is journalled against the first article, or against the order if it has none.
    if ((class_customer.empty() || !has_record(DBCS::by_partner(class_customer)))
        && !find_gruppo_in_clasco(card[DBCF::CFgr], of_group).ok())
        note(order.rows.empty() ? order.record : order.rows.front().record,
            "NAI/NAB - codice cf = %.6s CLASSE DI SCONTO NON TROVATA", class_customer);
}

std::optional<Dec> OrderTaker::class_price_of(const std::string& article) const
{
    // Of the kinds that getclasco returns, only this one carries a fixed price. Any other gives no
    // class price, and the checks compare with the price list instead.
    constexpr int net_price = 2;
    std::string expression;
    LireEuro price;
    return getclasco(article, expression, price, class_customer) == net_price ? std::optional(price.euro)
                                                                              : std::nullopt;
}

// Who orders at our prices leaves his column for them blank.
Dec OrderTaker::net_price(const OrderedArticle& row, const Dec& levy) const
{
    // With a levy of 0.50 in the row price, 10.50 becomes 10.00. A price of 0 is left alone, as it
    // would turn into -0.50.
    return levy_in_row_price && row.price.sign() != 0 ? row.price - levy : row.price;
}

void OrderTaker::name_rounded(Code text, const OrderedArticle& row, const Dec& given, const Dec& taken)
{
    if (given == taken)
        return;
    // Both figures go into the journal, and a person has to look at an order whose figures were
    // rounded.
    to_check = true;
    journal.add(MGetString(
        text, {std::to_string(row.record), row.code, figure_in_words(given), figure_in_words(taken)}));
}

void OrderTaker::take_row(CustomerOrderDraft& draft, const OrderedArticle& row)
{
    // An article that isn't found or a quantity of 0 loses the row but not the order. Otherwise
    // the article goes into the draft, followed by a row for each of its levies, and the prices
    // are compared at the end.
    const auto article = find_ordered(row);
    const std::string price = as_given(row.price);
    if (!article || article.id == 0) {
        note(row.record, "LIN - cod_for_tu = %.16s - prz ediel = %s - ARTICOLO NON TROVATO - err = %d",
            row.code, price, article.result.code);
        ++lost_rows;
        return;
    }
    const std::string code = article[DBMG::MGCD];
    // Added up unrounded, to match the total in the CNT record. Rows without an article on file
    // never get here, so their quantity shows up as a difference in check_totals.
    found_quantity = found_quantity + row.quantity;
    const Dec quantity = row.quantity.at(rules::settings().quantity_decimals);
    // Tested after rounding: without decimals a quantity of 0.4 becomes 0 and the row is left out.
    if (quantity.sign() == 0) {
        journal.add(
            MGetString(text_id::EDQ0, {std::to_string(row.record), code, figure_in_words(row.quantity)}));
        ++lost_rows;
        return;
    }
    name_deleted(row.record, article);
    if (article[DBMG::kind] == DBMG::kit) {
        to_check = true;
        journal.add(MGetString(text_id::EDKT, {std::to_string(row.record), code}));
    }
    // Only whole units count: 2.7 of an article with 3 parcels makes 2 * 3 = 6.
    parcels += article[DBMG::parcels] * NAsciiToLong(row.quantity.at(0, Rounding::cut).text());

    const std::optional<Dec> class_price = class_price_of(code);
    if (!class_price)
        note(row.record, "LIN - cod_for_tu = %.16s - ARTICOLO NON PRESENTE IN CS (prz ediel = %s MG = %s)",
            code, price, sale_price(article, today()).euro.text());

    // The levies are summed for one unit, so that the sum can be taken off a unit price; their
    // rows in the draft carry the quantity.
    const std::vector<Levy> levies = levies_of(article);
    Dec levy;
    for (const Levy& one : levies)
        levy = levy + one.price.euro;
    const Dec own_price = net_price(row, levy);
    // A row without a price is still taken, but the order is then marked to be checked.
    to_check |= row.price.sign() == 0;
    name_rounded(text_id::EDDP, row, own_price, as_unit_price(own_price));
    name_rounded(text_id::EDDQ, row, row.quantity, quantity);
    // The customer's price goes in as he gave it, less a contained levy, whatever the checks say
    // later. describe() names no row, so it follows its article at once, before the levy rows.
    draft.ro_to_ord(code, quantity, rules::price_from_euro(own_price), row.delivery);
    draft.describe(article[DBMG::long_description]);
    for (const Levy& one : levies)
        draft.ro_to_ord(one.article, quantity, one.price, row.delivery);
    controlli_finali_prezzi(row, article, class_price, levy);
}

// They only say what differs.
void OrderTaker::controlli_finali_prezzi(const OrderedArticle& row, RecordView<DBMG::Stored> card,
    const std::optional<Dec>& class_price, const Dec& levy)
{
    const auto text = [](const Dec& price) { return as_unit_price(price).text(); };
    const std::string article = card[DBMG::MGCD];
    const Dec own_price = sale_price(card, today()).euro;
    // The agreed net price if the class has one, otherwise the price in force on the list of the
    // customer whose prices count.
    const Dec reference = class_price ? *class_price : price_in_force(card, price_list, today()).euro;
    const Dec net = net_price(row, levy);
    if (differenza_maggiore_un_cent(net, reference))
        note(row.record, "LIN - cod_for_tu = %.16s - ERRORE PREZZO IN VIGORE (prz ediel = %s velto = %s)",
            article, as_given(net), text(reference));
    if (!row.allowances.empty()) {
        // Starts from the gross price of the first allowance and applies them in turn, each to
        // what the one before left: 20.00 less 10% is 18.00, and less a sum of 1.00 is 17.00. Six
        // decimals keep the rounding of single steps out of the result.
        Dec gross = row.allowances.front().gross_price;
        Dec discounted = gross;
        for (const Allowance& allowance : row.allowances)
            discounted = discounted
                - (allowance.percentage
                        ? discounted.times(*allowance.percentage, 6).over(Dec(100).widened(6), 6)
                        : allowance.amount);
        if (levy_in_row_price)
            discounted = discounted - levy;
        if (levy_in_base_price) {
            gross = gross - levy;
            discounted = discounted - levy;
        }
        if (differenza_maggiore_un_cent(net, discounted))
            note(row.record,
                "LIN - cod_for_tu = %.16s - PREZZO RIGA DIVERSO DA PREZZO SCONTATO (LIN = %s prz scnt = %s)",
                article, as_given(net), text(discounted));
        if (!class_price)
            note(row.record,
                "LIN - cod_for_tu = %.16s - ARTICOLO NON PRESENTE IN BASE-CS (base ediel = %s MG = %s)",
                article, as_given(gross), text(own_price));
        else if (differenza_maggiore_un_cent(*class_price, gross))
            note(row.record, "LIN - cod_for_tu = %.16s - ERRORE PREZZO BASE (base ediel = %s BASE-CS = %s)",
                article, as_given(gross), text(*class_price));
    }
    // Compared exactly, without the cent allowed above, and only if the row has charges. Charges
    // that include no "SIAE" leave row.levy at 0, which is reported when a levy is due.
    if (row.charges > 0 && row.levy != levy)
        note(row.record, "LIN - cod_for_tu = %.16s - IMPORTO SIAE DIFFERENTE (ALD = %s velto = %s)", article,
            as_given(row.levy), text(levy));
}

void OrderTaker::check_totals()
{
    if (!order.totals)
        return;
    // A total that is absent or 0 isn't checked.
    if (order.totals->quantity.value_or(Dec()).sign() != 0 && *order.totals->quantity != found_quantity)
        note(order.totals->record, "CNT - ERRORE TOTALE QUANTITA'");
    // Counts the LIN records as they were read, including rows that were lost, but not the levy
    // rows of the draft.
    if (order.totals->rows != Dec(static_cast<std::int64_t>(order.rows.size())))
        note(order.totals->record, "CNT - ERRORE TOTALE REC TIPO LIN");
}

void OrderTaker::name_twin(std::string_view customer)
{
    // Without a number there is nothing to compare. A twin doesn't refuse the order: the first one
    // found is journalled and marks it to be checked.
    if (order.number.empty())
        return;
    for (const auto& known : scan(DBOR::by_party(customer)))
        if (known[DBOR::their_reference] == order.number) {
            to_check = true;
            return journal.add(twin_in_words(order.number, known));
        }
}

Result OrderTaker::write(CustomerOrderDraft& draft)
{
    std::string notes;
    // Joined without a separator, because the parser has kept the blanks that part one note from
    // the next.
    for (const std::string& text : order.notes)
        notes += text;
    draft.head().set(DBOR::remarks, notes).set(DBOR::parcels, parcels);
    draft.refer_rows_to(order.number);
    return draft.genera_dbor_from_rowlist();
}

Result OrderTaker::take()
{
    // Has to exist before the first lookup, since its result is asked for after the last one.
    const database::AnswerWatch answers;
    // All unreadable records are named before the order is refused, and nothing is looked up for
    // it.
    for (const int record : order.unreadable)
        journal.add(MGetString(text_id::EDUR, {std::to_string(record), order.number}));
    if (!order.unreadable.empty())
        return refusal::order_unreadable;
    find_parties();
    // From here on the buyer stands in for a missing invoicee, so only `invoicee` needs to be
    // tested.
    if (!invoicee)
        invoicee = buyer;
    for (const std::string& text : order.notes)
        journal.add(formatted("FTX - NOTE: %s", text));
    const std::string customer = invoicee ? std::string((*invoicee)[DBCF::CFCD]) : "";
    if (invoicee) {
        name_deleted(order.record, *invoicee);
        find_class();
        name_twin(customer);
    } else {
        journal.add("CODICE CLIENTE FATT. NON TROVATO");
    }
    // If the place is the invoicee's own card, it has been named already.
    if (place && (*place)[DBCF::CFCD] != customer)
        name_deleted(order.record, *place);

    // Begun even without a customer, so that the rows are still checked and the journal shows all
    // that is wrong at once. The refusals for missing parties come after the rows.
    CustomerOrderDraft draft(customer, sources.type, order.date);
    draft.use_own_currency();
    draft.head()
        .set(DBOR::discount, "")
        .set(DBOR::their_reference, order.number)
        .set(DBOR::delivery_date, order.delivery)
        .set(DBOR::groups_notes, true)
        .set(DBOR::partial_evasion, false)
        .set(DBOR::groups_orders, false);
    std::string agent;
    // The place's agent goes first; the invoicee's is taken only if the place is missing or
    // proposes none.
    for (const auto& card : {place, invoicee})
        if (card && agent.empty())
            agent = proposed_agent((*card)[DBCF::CFAG]);
    const bool has_place = place && draft.take_destination((*place)[DBCF::CFCD]);
    draft.head().set(DBOR::agent, agent);
    for (const OrderedArticle& row : order.rows) {
        take_row(draft, row);
        // Tested after each row, levies included. The flag also tells take_all to leave the rest
        // of the file unread.
        if (too_long = draft.rows().size() > most_rows; too_long)
            return refusal::order_too_long;
    }
    check_totals();
    // Comes before the refusals below, so that a failed answer isn't reported as a missing
    // customer or place.
    if (const Result missed = answers.result(); !missed.ok())
        return missed;
    if (!invoicee)
        return customer_missing;
    if (!has_place)
        return place_missing;
    if (draft.rows().empty())
        return refusal::order_without_articles;
    // What could be read is still written, but the order is marked and the journal says how many
    // rows are lacking.
    if (lost_rows > 0) {
        to_check = true;
        journal.add(MGetString(text_id::EDLR, {order.number, std::to_string(lost_rows)}));
    }
    return write(draft);
}

// ---- The file

static std::string order_type()
{
    // The firm's setting wins and isn't checked here. Without one, "09" serves if it is a selling
    // document, otherwise the proposed type.
    const std::string wanted = FirmSettings("edi").value("tipo_ordine");
    constexpr std::string_view usual = "09";
    if (!wanted.empty())
        return wanted;
    return kind_of(find_record(TBTD::by_code(usual))) == Selling::document ? std::string(usual)
                                                                           : proposed_type<Selling>();
}

static Result read_sources(Sources& sources)
{
    sources.checks = read_customer_table("ORDERS-CONFIG.TXT");
    sources.own_code = FirmSettings("edi").value("mittente");
    sources.own_vat_number = company_record()[TBUT::UTpi];
    sources.type = order_type();
    return sources.customers.read();
}

static Result take_all(
    const std::vector<ReceivedOrder>& received, PartnerJournal& journal, ImportedOrders& count)
{
    Sources sources;
    if (const Result read = read_sources(sources); !read.ok())
        return read;
    Job job(id("ORDE"), MGetString(text_id::EDOJ), static_cast<std::int32_t>(received.size()));
    if (!job)
        return database::code::cancelled;
    bool goes_on = true;
    for (const ReceivedOrder& order : received) {
        // Once the run has stopped, the remaining orders are only counted as unread and named in
        // the journal, so that each order of the file is accounted for.
        if (!goes_on) {
            ++count.unread;
            journal.add(MGetString(text_id::EDON, {order.number}));
            continue;
        }
        OrderTaker taker(order, sources, journal);
        const Result taken = taker.take();
        // A result above 0 is the internal number of the new order; anything else is a refusal or
        // a failure.
        if (taken > 0) {
            ++count.taken;
            count.to_check += taker.is_to_check() ? 1 : 0;
            journal.add(formatted("Ordine numero %.35s acquisito correttamente con numero int. %d (OK)",
                order.number, taken.code));
        } else {
            ++count.refused;
            journal.add(taker.is_too_long() ? "IMPOSSIBILE ACQUISIRE UN ORDINE > 100 RIGHE"
                                            : formatted("ERRORE DURANTE L'INSERIMENTO = %d", taken.code));
            journal.add(MGetString(text_id::EDNO, {order.number, why_refused(taken)}));
        }
        // The step comes first in the condition, so the job moves on even for the order that stops
        // the run.
        goes_on = job.step(order.number) && !taker.is_too_long();
    }
    return 0;
}

}

namespace norvo {

Result import_orders(const std::string& path, PartnerJournal& journal, ImportedOrders& orders)
{
    std::string file;
    if (const Result read = read_text(path, file); !read.ok())
        return read;
    const auto received = edi::parse_orders(file);
    // A file without a single BGM gives no orders and is refused before the sources are read.
    return received.empty() ? Result(refusal::no_edi_orders) : edi::take_all(received, journal, orders);
}

}

void import_orders()
{
    using namespace norvo;
    import_partner_file(
        text_id::EDOI, text_id::EDOX, [](const std::string& path, PartnerJournal& journal) -> FileOutcome {
            ImportedOrders orders;
            const Result result = import_orders(path, journal, orders);
            // Refused and unread orders are shown as one figure. If no order was counted at all,
            // only the result goes back, without a summary.
            const int left_out = orders.refused + orders.unread;
            if (orders.taken + left_out == 0)
                return {result, {}};
            const std::string taken = std::to_string(orders.taken);
            const std::string others = std::to_string(left_out);
            return {result,
                orders.to_check == 0
                    ? MGetString(text_id::EDOS, {taken, others})
                    : MGetString(text_id::EDOC, {taken, std::to_string(orders.to_check), others})};
        });
}

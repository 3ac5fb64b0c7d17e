/*
 * Turns a customer's order into records of fixed length, a head and one for each article row, and
 * adds them to two files that wait in the outgoing folder. CustomerRecords makes the rows before
 * the head, because the head states their number; both carry the account and the order number,
 * which tie them together across the files. cdep_append_halmex_order checks the settings, reads
 * the order, has the records made and touches the files last. Of the three entry points one adds
 * an order, one adds and sends it, and one sends what is already waiting.
 */
#include "norvo/partners/distributor/customer_files.h"

#include "common/errors.h"
#include "common/partners.h"
#include "database/network/traffic.h"
#include "database/records.h"
#include "norvo/exchange/out_file.h"
#include "norvo/partners/contracts/supplier_order.h"
#include "norvo/partners/distributor/order_files.h"
#include "norvo/partners/distributor/settings.h"
#include "norvo/session/session.h"

#include <algorithm>

namespace norvo::distributor {

bool takes_customer_order(stored::ConstPlace)
{
    return has_distributor();
}

namespace {

// One order while its records are made.
class CustomerRecords {
public:
    CustomerRecords(
        const OrderOf<Selling>& order, const Identity& identity, const Sender& sender, SentFile& sent)
        : order(order)
        , identity(identity)
        , sender(sender)
        , sent(sent)
    {
    }

    Result make();

    // Kept apart because they go into different files. They are complete only when make() has
    // succeeded.
    std::string heads, rows;

private:
    Result cdep_halm_riempi_riga(std::size_t place, bool is_last);
    Result cdep_halm_riempi_testata();
    Result add(const Line& line, std::string_view about, std::string& records);

    std::string order_number() const { return std::to_string(order.head[DBOR::internal_number]); }
    // Looks at the bounds itself, so it may be asked about a second row that the order doesn't
    // have.
    bool is_text(std::size_t place) const
    {
        return place < order.rows.size() && rules::is_description(order.rows[place][DBRO::article]);
    }
    // Doesn't look at the bounds: the place must be that of a row.
    bool is_article(std::size_t place) const
    {
        return !order.rows[place].blank(DBRO::article) && !is_text(place);
    }

    const OrderOf<Selling>& order;
    const Identity& identity;
    // A copy, whereas the order, the identity and `sent` are references and must outlive this
    // object.
    const Sender sender;
    SentFile& sent;
    // Counted while the rows are made and read by the head.
    int row_records = 0;
};

}

// He reads plain letters alone.
static std::string sanitize_string(std::string record)
{
    // One blank for each byte keeps the length, so the columns stay where they are. The letter is
    // taken as unsigned, since bytes from 0x80 up would be negative where char is signed.
    std::ranges::replace_if(
        record, [](unsigned char letter) { return letter < 0x20 || letter >= 0x80; }, ' ');
    return record;
}

Result CustomerRecords::add(const Line& line, std::string_view about, std::string& records)
{
    // A line that isn't sound is not added, and `about` tells the person which row it was; for the
    // head it is empty.
    if (!line.is_sound()) {
        sent.at = about;
        return refusal::figure_too_long;
    }
    // The line end is added after the cleaning, which would turn it into blanks.
    records += sanitize_string(line.text()) + "\r\n";
    return 0;
}

Result CustomerRecords::cdep_halm_riempi_riga(std::size_t place, bool is_last)
{
    const auto& ordered = order.rows[place];
    const std::string code = ordered[DBRO::article];
    const std::string about = row_in_words(place, code);
    const auto article = find_record(DBMG::by_code(code));
    const rules::Dec pieces = pieces_of<Selling>(ordered);
    std::string quantity;
    // The quantity goes in thousandths: 2.5 pieces become 2500. An article that can't be read or
    // isn't on file refuses the whole order, because a row left out would go unnoticed.
    const Result readable = article.failed() ? article.result
        : !article                           ? Result(refusal::not_in_archive)
                   : quantity_in(customer_row::quantity, pieces.times(1000, pieces.decimals()), quantity);
    if (!readable.ok()) {
        sent.at = about;
        return readable;
    }
    // Numbered by its place in the order, where text rows count too: the third row gets three
    // times row_step even if the first is a text. The numbers may therefore have gaps.
    Line line(customer_row::length, fixed::Letters::as_stored);
    line.put(customer_row::account, identity.account)
        .put(customer_row::order, order_number())
        .put(customer_row::number, row_step * static_cast<int>(place + 1))
        .put(customer_row::article, code)
        .put(customer_row::service_code, article[DBMG::service_code])
        .put(customer_row::suppliers_code, article[DBMG::supplier[0]][DBMG::Supplier::own_code])
        .put(customer_row::quantity, quantity)
        .put_day(customer_row::date,
            wanted_on(ordered[DBRO::delivery_date], order.head[DBOR::delivery_date], order.head[DBOR::date]))
        .put(customer_row::kind, "I");
    // Texts at the very top of the order travel with its last article, two at most, and the second
    // only if the first row is a text as well. Texts further down are not sent.
    if (is_last && is_text(0)) {
        line.put(customer_row::note, order.rows[0][DBRO::description]);
        if (is_text(1))
            line.put(customer_row::second_note, order.rows[1][DBRO::description]);
    }
    ++row_records;
    return add(line, about, rows);
}

static void put_address(Line& line, const PartyColumns& columns, const DestinationAddress& of)
{
    // The names follow the order of the members in DestinationAddress, so a change there must be
    // made here too. The second name is not sent, and the country stays empty when the whole
    // address is.
    const auto& [name, more_name, address, town, postcode, province] = of;
    line.put(columns.name, name)
        .put(columns.address, address)
        .put(columns.town, town)
        .put(columns.postcode, postcode)
        .put(columns.province, province)
        .put(columns.country, of == DestinationAddress() ? "" : "IT");
}

// Some tenders are named by their own identifier in the ticket's place.
static std::string ticket_of(RecordView<DBOR::Stored> order)
{
    // For agreements 18 and 19 the first ten letters of the identifier are sent; for others, what
    // the order has for traceability.
    const Agreement known = agreement(order[DBOR::agreement]);
    return known.number == 18 || known.number == 19 ? known.tender_id.substr(0, 10)
                                                    : order[DBOR::traceability];
}

Result CustomerRecords::cdep_halm_riempi_testata()
{
    constexpr DayNumber days_to_get_ready = 3;
    const auto& from = order.head;
    // Without a delivery date the order's own date serves. The goods are to be ready three
    // calendar days before: for the 20th, on the 17th.
    const DayNumber date = from[DBOR::delivery_date] != 0 ? from[DBOR::delivery_date] : from[DBOR::date];
    const auto customer = find_record(DBCF::by_code(from[DBOR::party]));
    const auto destination = find_record(DBCF::by_code(from[DBOR::destination]));
    // Only a failed read stops the head; a card that isn't on file does not.
    if (customer.failed() || destination.failed())
        return customer.failed() ? customer.result : destination.result;
    Line line(customer_head::length, fixed::Letters::as_stored);
    // All rows must have been made by now, or row_records would be too low.
    line.put(customer_head::account, identity.account)
        .put(customer_head::number, order_number())
        .put_day(customer_head::ready, static_cast<DayNumber>(date - days_to_get_ready))
        .put_day(customer_head::date, date)
        .put(customer_head::notes, destination[DBCF::CFno])
        .put(customer_head::carrier_text, from[DBOR::second_carrier_text])
        .put(customer_head::contact, destination[DBCF::CFrn])
        .put(customer_head::telephone, destination[DBCF::CFrt])
        .put(customer_head::service, sender.other_firm ? "H09" : "B32")
        .put(customer_head::carrier, sender.other_firm ? "FR" : "")
        .put(customer_head::kind, "I")
        .put(customer_head::rows, row_records)
        .put(customer_head::fax, destination[DBCF::CFfx])
        .put(customer_head::mail, destination[DBCF::CFEM])
        .put(customer_head::ticket, ticket_of(from));
    put_address(line, customer_head::customer, address_on_card(customer));
    // An address typed into the order wins over the one on the destination's card.
    put_address(
        line, customer_head::destination, typed_address(order).value_or(address_on_card(destination)));
    // Put after the notes, because it goes into the first place of their field.
    if (from[DBOR::causal] == "9095")
        line.put(letters(customer_head::notes.place, 1), "&");
    return add(line, {}, heads);
}

Result CustomerRecords::make()
{
    // Found beforehand, since texts may follow the last article and its record has to carry the
    // notes. Without any article no row is made, and the head states 0 rows.
    std::size_t last = 0;
    for (std::size_t i = 0; i < order.rows.size(); ++i)
        last = is_article(i) ? i : last;
    Result result = 0;
    for (std::size_t i = 0; i < order.rows.size() && result.ok(); ++i)
        if (is_article(i))
            result = cdep_halm_riempi_riga(i, i == last);
    // A row that fails leaves the order without a head, and the caller then adds nothing to the
    // files.
    return result.ok() ? cdep_halm_riempi_testata() : result;
}

// Suffix "AB" gives "XSMTCTIAB.AB" and "XSMTCRIAB.AB". Heads come first and rows second, and the
// caller fills them by these places.
static std::vector<Waiting> cdep_assegna_halmex_fspec(const Identity& identity)
{
    const std::string& suffix = identity.suffix;
    return {{"XSMTCTI" + suffix + "." + suffix}, {"XSMTCRI" + suffix + "." + suffix}};
}

static Result cdep_append_halmex_order(
    std::int32_t card, Drafts drafts, std::string& folder, std::vector<Waiting>& files, SentFile& sent)
{
    const database::AnswerWatch answers;
    FirmSettings agreed(group);
    const Sender from = sender();
    const Identity known = identity(agreed, from, Known::by_account);
    // Asked after identity(), which is where missing values are noticed, and before the order is
    // read.
    sent.at = agreed.missing();
    if (!sent.at.empty())
        return refusal::firm_setting_missing;
    OrderOf<Selling> order;
    Result result = outgoing_folder(folder);
    if (result.ok())
        result = read_sent_order<Selling>(card, order, sent, drafts);
    if (!result.ok())
        return result;
    CustomerRecords records(order, known, from, sent);
    result = records.make();
    // Articles and cards were looked up while the records were made, so the watch is asked once
    // more before anything reaches the files.
    if (result.ok())
        result = answers.result();
    if (!result.ok())
        return result;
    files = cdep_assegna_halmex_fspec(known);
    files[0].records = records.heads;
    files[1].records = records.rows;
    // Names the file of the heads alone, though both are written.
    sent.path = folder + files[0].file;
    return add_to_files(folder, files, customer_head::number);
}

}

using namespace norvo;

// Drafts are refused here, while the function that also sends asks about them.
Result cdep_aggiungi_a_file_halmex(std::int32_t order, SentFile& sent)
{
    std::string folder;
    std::vector<distributor::Waiting> files;
    return distributor::cdep_append_halmex_order(order, Drafts::refused, folder, files, sent);
}

Result cdep_crea_e_trasmetti_file_halmex(std::int32_t order, SentFile& sent)
{
    std::string folder;
    std::vector<distributor::Waiting> files;
    const Result added
        = distributor::cdep_append_halmex_order(order, Drafts::asked_about, folder, files, sent);
    // Sending follows only if the order was added. The result tells of the adding alone, not of
    // how the sending went.
    if (added.ok())
        distributor::put_away(folder, files,
            MGetString(text_id::HAAT) + "\n" + distributor::said_of_answers(), sent,
            "cdep_crea_e_trasmetti_file_halmex");
    return added;
}

// Needs no order: the file names follow from the identity, and no records are added to them here.
void cdep_raw_transmit_file_halmex()
{
    FirmSettings agreed(distributor::group);
    const auto known = distributor::identity(agreed, distributor::sender(), distributor::Known::by_account);
    distributor::send_waiting(
        agreed, distributor::cdep_assegna_halmex_fspec(known), {}, "cdep_raw_transmit_file_halmex");
}

// The files in which each line is a destination, with a quantity for each of the contract's articles.
#include "common/contracts.h"
#include "common/partners.h"
#include "database/shared_keys.h"
#include "kt4/base/format.h"
#include "norvo/partners/contracts/order_lines.h"
#include "norvo/partners/contracts/order_rows.h"
#include "norvo/partners/contracts/run.h"
#include "norvo/prints/job.h"
#include "norvo/session/session.h"
#include "records/DBCF.h"

#include <set>

namespace norvo::contracts {

namespace {

struct Ordered {
    // A copy, since the goods that ordered_in adds for the hardware are made up there and aren't
    // in the flow.
    Goods goods;
    std::int64_t quantity;
};

// Carries one file from its lines to its orders. run checks all values first, then takes each line
// through pair_of, fill and OrderWriter::write. agreed must stay declared before parties: members
// are initialized in that order, and parties_of reads agreed and notes in it what is missing.
class TextFlow {
public:
    TextFlow(const Flow& flow, PartnerJournal& journal, ContractOrders& orders)
        : flow(flow)
        , journal(journal)
        , orders(orders)
        , agreed(agreed_values(flow))
        , parties(parties_of(flow, agreed))
        , terms(flow.terms)
    {
        terms.tag = parties.tag;
    }

    Result run(const std::vector<OrderLine>& lines);

private:
    void check_values(const std::vector<OrderLine>& lines);
    OrderPair pair_of(const OrderLine& line) const;
    void describe(OrderPair& pair, std::string_view text) const;
    Result fill(OrderPair& pair, const OrderLine& line, std::int32_t record);
    Result order_goods(OrderPair& pair, const OrderLine& line, const Ordered& ordered);
    enum class Side { both, customer };
    Result add(OrderPair& pair, const std::string& setting, std::int64_t quantity, Side side,
        const std::string& discount = {});
    void tell(const Ordered& ordered, const OrderLine& line, std::int32_t record);

    const Flow& flow;
    PartnerJournal& journal;
    ContractOrders& orders;
    FirmSettings agreed;
    const Parties parties;
    ContractTerms terms;
};

}

// In the order of the rows; what the work needs stands behind it.
static std::vector<Ordered> ordered_in(const Flow& flow, const OrderLine& line)
{
    std::vector<Ordered> all;
    // One sum for each kind of hardware, over all goods of the line, so that each kind gives a
    // single row.
    std::int64_t needed[std::size(hardware)] = {};
    for (const Goods& goods : flow.goods) {
        // goods.quantity isn't an amount but the place of this article's column among the line's
        // quantities.
        const std::int32_t quantity = line.quantities[goods.quantity];
        if (quantity <= 0)
            continue;
        all.push_back({goods, quantity});
        // Bit i of the mask stands for hardware[i]: goods with mask 5 and quantity 3 add 3 to
        // needed[0] and needed[2].
        for (std::size_t i = 0; i < std::size(hardware); ++i)
            needed[i] += goods.hardware >> i & 1 ? quantity : 0;
    }
    for (std::size_t i = 0; i < std::size(hardware); ++i) {
        if (needed[i] > 0)
            all.push_back({{.name = hardware[i], .quantity = 0}, needed[i]});
    }
    return all;
}

static std::string setting(std::string_view kind, const Goods& goods)
{
    return std::string(kind) + "." + std::string(goods.name);
}

// Of articles, only those that this file orders.
void TextFlow::check_values(const std::vector<OrderLine>& lines)
{
    // A set, so that a setting shared by many lines is asked for once.
    std::set<std::string> needed;
    for (const Description& description : flow.descriptions)
        needed.emplace(description.setting);
    needed.emplace(flow.service);
    for (const OrderLine& line : lines) {
        for (const auto& [goods, quantity] : ordered_in(flow, line)) {
            needed.insert(setting("articolo", goods));
            if (goods.has_warranty)
                needed.insert(setting("garanzia", goods));
            if (goods.has_service)
                needed.insert(setting("servizio", goods));
        }
    }
    // Descriptions taken from the file and flows without a service leave an empty name here, which
    // isn't a setting.
    needed.erase("");
    for (const std::string& name : needed)
        agreed.needed(name);
    // This also includes what parties_of has missed, because both asked the same agreed.
    orders.missing = agreed.missing();
}

// ---- Rows

void TextFlow::describe(OrderPair& pair, std::string_view text) const
{
    const ContractRow row {.article = "#", .text = std::string(text), .printed_on = flow.described_on};
    // The same text goes into both orders, so that supplier and customer read the same
    // description.
    pair.sold.rows.push_back(row);
    pair.bought.rows.push_back(row);
}

// All articles of a value, each in that quantity.
Result TextFlow::add(OrderPair& pair, const std::string& setting, std::int64_t quantity, Side side,
    const std::string& discount)
{
    const RowTerms row_terms {.purchase_agreement = parties.purchase_agreement,
        .sale_agreement = parties.sale_agreement,
        .agent = parties.agent,
        .discount = discount,
        .agreed_prices = flow.agreed_prices};
    // One setting can list several articles; each gets a row of its own with the full quantity,
    // which isn't divided among them.
    for (const std::string& article : agreed.list(setting)) {
        RowPair rows;
        // Rows added before a failure stay in the pair, so the caller must drop the pair and not
        // write it.
        if (const Result filled = fill_one_row_or_and_aq(article, quantity, row_terms, rows, &journal);
            !filled.ok())
            return filled;
        pair.sold.rows.push_back(std::move(rows.sold));
        // For Side::customer the bought row is made as well and then dropped: the supplier isn't
        // asked for it.
        if (side == Side::both)
            pair.bought.rows.push_back(std::move(rows.bought));
    }
    return 0;
}

Result TextFlow::order_goods(OrderPair& pair, const OrderLine& line, const Ordered& ordered)
{
    const Goods& goods = ordered.goods;
    // The discount of the line holds for the article alone; warranty and service are added without
    // it.
    Result added = add(pair, setting("articolo", goods), ordered.quantity, Side::both, line.discount);
    if (added.ok() && goods.has_warranty)
        added = add(pair, setting("garanzia", goods), ordered.quantity, Side::customer);
    if (added.ok() && goods.has_service)
        added = add(pair, setting("servizio", goods), 1, Side::both);
    if (added.ok() && !goods.remark.empty())
        describe(pair, goods.remark);
    return added;
}

void TextFlow::tell(const Ordered& ordered, const OrderLine& line, std::int32_t record)
{
    const Goods& goods = ordered.goods;
    if (goods.told == Goods::Told::nothing)
        return;
    const std::string own_name = agreed.value(setting("nome", goods));
    journal.add(formatted("preparata la riga d'ordine tipo %s%s %d dest: %6.6s",
                    own_name.empty() ? std::string(goods.name) : own_name,
                    goods.told == Goods::Told::quantity ? " qta" : "", ordered.quantity, line.destination),
        record);
}

Result TextFlow::fill(OrderPair& pair, const OrderLine& line, std::int32_t record)
{
    for (const Description& description : flow.descriptions) {
        const std::string text
            = description.text == 0 ? agreed.value(description.setting) : line.texts[description.text - 1];
        describe(pair, std::string(description.words) + text);
    }
    for (const Ordered& ordered : ordered_in(flow, line)) {
        if (const Result added = order_goods(pair, line, ordered); !added.ok())
            return added;
        tell(ordered, line, record);
    }
    // The flow's own service comes last and once for each destination, beside those that belong to
    // single goods.
    return flow.service.empty() ? Result() : add(pair, std::string(flow.service), 1, Side::both);
}

// ---- Orders

OrderPair TextFlow::pair_of(const OrderLine& line) const
{
    // A file that gives no date of order has 0 here, and the order takes today's.
    OrderPair pair = new_pair(flow, parties, line.order_date != 0 ? line.order_date : today());
    // new_pair has already entered the contract's customer; only where there is none does the line
    // name him.
    if (parties.customer.empty())
        pair.sold.customer = code_on_file(DBCF::by_code, line.customer);
    pair.sold.destination = pair.bought.destination = code_on_file(DBCF::by_code, line.destination);
    pair.sold.delivery = pair.bought.delivery = line.delivery;
    pair.sold.installation = line.installation;
    pair.sold.reference
        = flow.reference.empty() ? line.texts[flow.reference_text - 1] : std::string(flow.reference);
    pair.sold.obsolete_quantity = line.to_collect;
    pair.sold.latest_installation = line.latest_installation;
    pair.sold.protocol_date = line.protocol_date;
    pair.sold.number = line.number;
    return pair;
}

Result TextFlow::run(const std::vector<OrderLine>& lines)
{
    // All settings and parties are checked before the first order, as orders already written
    // wouldn't be taken back.
    check_values(lines);
    if (!orders.missing.empty())
        return refusal::firm_setting_missing;
    if (const Result fit = check_parties(flow, parties, orders.missing); !fit.ok())
        return fit;
    const auto count = static_cast<std::int32_t>(lines.size());
    // One step before the rows are filled and one after each order: three with a purchase, two
    // without. It has to match the calls of job.step here and in OrderWriter.
    const int steps_of_line = flow.buys ? 3 : 2;
    Job job(flow.command, MGetString(text_id::COJB), count * steps_of_line);
    if (!job)
        return database::code::cancelled;
    OrderWriter writer(job, journal, orders);
    // Takes the first record that gets no orders. If 10 lines end before record 4, the journal
    // names 4 and refused grows by 7; after the last line, record is count + 1, so nothing is
    // named and 0 is added.
    const auto end_before = [&](std::int32_t record) {
        if (record <= count)
            journal.add(MGetString(text_id::CORE, {std::to_string(record)}), record);
        orders.refused += count - record + 1;
        return 0;
    };
    for (std::int32_t record = 1; record <= count; ++record) {
        const OrderLine& line = lines[static_cast<std::size_t>(record - 1)];
        OrderPair pair = pair_of(line);
        // An article that can't be filled in ends the whole run, not just this line, and nothing
        // of the line is written.
        if (!job.step(line.destination) || !fill(pair, line, record).ok())
            return end_before(record);
        // A line without rows makes no order and isn't counted as refused.
        if (!pair.sold.rows.empty() && !writer.write(pair, terms))
            return end_before(record + 1);
    }
    // A run that was ended early gives 0 as well; orders.refused and the journal tell the
    // difference.
    return 0;
}

Result generate_from_text(
    const Flow& flow, const std::string& path, PartnerJournal& journal, ContractOrders& orders)
{
    LinesRead<OrderLine> file = read_order_lines(path, flow.columns, journal);
    // When the file can't be taken, refused holds the number of unreadable fields instead of
    // destinations.
    if (!file.can_be_taken(journal))
        return orders.refused = file.unreadable, file.result;
    return TextFlow(flow, journal, orders).run(file.lines);
}

}

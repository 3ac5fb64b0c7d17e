/*
 * Recounts what has left of each order's rows from the stored movements, and what each article has
 * open from those rows, and tells where the stored figures differ. The orders go before the
 * articles, because the articles' sums are made from rows that the first pass may have corrected.
 * A record is first looked at while others can write; if it seems to differ or can't be read, it
 * is looked at again inside a Transaction, and only this second look reports and, if asked to,
 * writes. The Verifier's result carries the number of differences in its code until a failure or a
 * cancellation replaces it and ends the work.
 */
#include "norvo/orders/order_verification.h"

#include "database/records.h"
#include "database/transaction.h"
#include "norvo/session/status.h"
#include "norvo/trade/paid_goods.h"
#include "records/DBRI.h"
#include "records/DBRM.h"
#include "rules/evaded_value.h"
#include "rules/returned_goods.h"
#include "rules/stock.h"

namespace norvo {

using rules::Dec;

namespace {

using Kind = OrderDifference::Kind;

// What one look at an order or an article has found. Only one that `corrects` writes.
struct Look {
    bool is_exact = false;  // nobody else can write
    bool corrects = false;
    std::vector<OrderDifference> differences = {};
    Result result = {};

    // The first failure stays: later steps neither clear nor replace it.
    void note(Result step) { result = result.ok() && !step.ok() ? step : result; }
    // Does nothing in a look that doesn't correct or has already failed, so the same code serves
    // both looks.
    template <class Of> void store(const Filed<Of>& record)
    {
        if (corrects && result.ok())
            note(store_record(record));
    }
    template <class Of> std::vector<Filed<Of>> all(const KeyValue<Of>& key)
    {
        // Read out whole, so that the records can be changed and stored once the scan is over. If
        // it breaks off, those read so far are returned and the failure is noted.
        std::vector<Filed<Of>> records;
        auto found = scan(key);
        for (const auto& record : found)
            records.push_back(record);
        note(found.result());
        return records;
    }
};

// Each movement of the order is counted for one of its rows, then every row's stored evasion is
// compared with its count. `rows` and `evaded` share their index, which is one less than the row's
// number.
template <class Orders> class OrderLook {
public:
    OrderLook(Look& look, std::int32_t order)
        : look(look)
        , order(order)
        , rows(look.all(Orders::rows_by_head(order)))
        , evaded(rows.begin(), rows.end())
    {
    }

    void verify()
    {
        auto movements
            = look.all(DBRM::by_order(rules::OrderReference {order, Orders::purchases}.to_store()));
        rules::sort_as_typed(movements);
        // A movement with row 0 names no row of the order and is left out.
        for (auto& by : movements)
            if (by[DBRM::order_row] != 0)
                count(by);
        // Only differences that compare finds call for storing the order: a movement that named
        // another row has been stored by count itself.
        const std::size_t before = look.differences.size();
        for (std::size_t i = 0; i < rows.size(); ++i)
            compare(i);
        if (look.differences.size() > before && look.corrects)
            store_with_marks();
        // Articles that the order doesn't have are only reported; there is no row to correct.
        look.differences.insert(look.differences.end(), strangers.begin(), strangers.end());
    }

private:
    OrderDifference difference(Kind kind, std::string article, std::size_t row) const
    {
        return {.kind = kind,
            .purchases = Orders::purchases,
            .article = std::move(article),
            .order = order,
            .order_row = static_cast<std::int32_t>(row)};
    }

    // For the row that it names; if that has another article, for the first with its own.
    void count(Filed<DBRM::Stored>& by)
    {
        const std::string article = by[DBRM::article];
        const auto holds_it = [&](const auto& row) { return row[Orders::article] == article; };
        // Rows are numbered from 1, so row 3 is at place 2. A negative number turns into a huge
        // place and fails the test of the size.
        auto place = static_cast<std::size_t>(by[DBRM::order_row] - 1);
        if (place >= rows.size() || !holds_it(rows[place])) {
            place = static_cast<std::size_t>(std::ranges::find_if(rows, holds_it) - rows.begin());
            if (place == rows.size())
                return count_stranger(by);
            OrderDifference& wrong
                = look.differences.emplace_back(difference(Kind::names_other_row, article, place + 1));
            wrong.movement = by[DBRM::head];
            // Kept before the movement gets its new number: the sales document still has the old
            // one, and correct_document finds its row by it.
            wrong.movement_row = by[DBRM::order_row];
            by.set(DBRM::order_row, place + 1);
            look.store(by);
            correct_document(by, wrong.movement_row);
        }
        evaded[place].add(rules::moved_by<Orders>(rows[place], by,
            [](std::int32_t movement) { return find_record(DBMV::by_number(movement))[DBMV::kind]; }));
    }

    // Each time it is saved, it writes its movement anew.
    void correct_document(RecordView<DBRM::Stored> by, std::int32_t named)
    {
        // If the document kept the old number, its next saving would bring the wrong row back into
        // the movement. A movement without a sales document has 0 here.
        const std::int32_t document = find_record(DBMV::by_number(by[DBRM::head]))[DBMV::sales_document];
        if (document == 0)
            return;
        // Order, old row number and article must all agree, so that the document's other rows keep
        // theirs.
        for (auto& row : look.all(DBRI::by_head(document)))
            if (row[DBRI::order] == by[DBRM::order] && row[DBRI::order_row] == named
                && row[DBRI::article] == by[DBRM::article]) {
                row.set(DBRI::order_row, by[DBRM::order_row]);
                look.store(row);
            }
    }

    // One difference for each article, which names the first movement found and sums the pieces of
    // all: movements of 3 and 5 pieces give a single difference of 8.
    void count_stranger(RecordView<DBRM::Stored> by)
    {
        const std::string article = by[DBRM::article];
        auto known = std::ranges::find(strangers, article, &OrderDifference::article);
        if (known == strangers.end()) {
            known = strangers.insert(known,
                difference(
                    Kind::article_not_ordered, article, static_cast<std::size_t>(by[DBRM::order_row])));
            known->movement = by[DBRM::head];
            known->movement_row = by[DBRM::row];
        }
        known->found = known->found + rules::pieces_of(by);
    }

    void compare(std::size_t place)
    {
        auto& row = rows[place];
        const Dec found = evaded[place].quantity().typed();
        // Texts have no evasion to compare. For the others the quantity decides, and the value is
        // written along with it.
        if (rules::is_description(row[Orders::article]) || found == row[Orders::evaded].typed())
            return;
        OrderDifference& wrong
            = look.differences.emplace_back(difference(Kind::evaded, row[Orders::article], place + 1));
        // Must be read before set_evaded overwrites it.
        wrong.kept = row[Orders::evaded].typed();
        wrong.found = found;
        rules::set_evaded<Orders>(row, rules::RowQuantity(found), evaded[place].value());
    }

    void store_with_marks()
    {
        auto head = find_record(Orders::by_internal_number(order));
        look.note(head.result);
        // The order's marks depend on its rows together, so they are set once each row has its new
        // figure. If the head couldn't be read, the noted failure keeps store from writing
        // anything.
        const std::vector<RecordRef<typename Orders::Row>> marked(rows.begin(), rows.end());
        rules::mark_evasion<Orders>(head, marked);
        look.store(head);
        for (const auto& row : rows)
            look.store(row);
    }

    Look& look;
    const std::int32_t order;
    // Must stay declared before `evaded`, which the constructor builds from it: members are
    // initialised in the order of their declaration.
    std::vector<Filed<typename Orders::Row>> rows;
    std::vector<rules::EvadedRow<Orders>> evaded;  // each of them
    std::vector<OrderDifference> strangers;
};

// What customers have paid and still fetch, by article. As all documents tell it, it is added up again only
// once somebody has written one.
class PaidPieces {
public:
    Result follow()
    {
        ArchiveStatus status;
        // Read before the adding up: a document written during it changes the status again, so the
        // next call adds up anew.
        Result result = read_archive_status(DBDF::code, status);
        if (!result.ok() || (is_read && status.changes == changes))
            return result;
        pieces.clear();
        result = each_paid_row([&](const auto&, const std::string& article, const Dec& more) {
            pieces[article] = pieces[article] + more;
        });
        // After a failure the sums may be incomplete, so the next call doesn't rely on them.
        is_read = result.ok();
        changes = status.changes;
        return result;
    }
    Dec operator[](const std::string& article) const
    {
        const auto found = pieces.find(article);
        return found == pieces.end() ? Dec() : found->second;
    }

private:
    bool is_read = false;
    std::int32_t changes = 0;
    std::map<std::string, Dec> pieces;
};

template <class Orders> void verify_article(Look& look, const std::string& code, const Dec& paid)
{
    auto article = find_record(DBMG::by_code(code));
    // An article that is gone by now is no failure; any other result of the reading is noted.
    if (!article || !rules::is_normal_article(article))
        return look.note(article.missing() ? Result() : article.result);
    // With 4 pieces paid and still to fetch, and two counting rows that await 6 and 10, the
    // article should have 20 open.
    Dec open = paid;
    bool is_ordered = paid.sign() != 0;
    for (const auto& row : look.all(Orders::rows_by_article(code))) {
        // Tells the two kinds of difference apart: a counting row or paid goods explain an open
        // quantity, even if a wrong one.
        is_ordered = is_ordered || row[Orders::row_counts];
        if (row[Orders::row_counts])
            open = open + rules::awaited_pieces<Orders>(row);
    }
    if (open.compare(article[Orders::open_in_article]) == 0)
        return;
    look.differences.push_back({is_ordered ? Kind::open : Kind::open_without_orders, Orders::purchases, code,
        article[Orders::open_in_article], open});
    article.set(Orders::open_in_article, open);
    look.store(article);
}

class Verifier {
public:
    explicit Verifier(const OrderVerification& verification)
        : verification(verification)
    {
    }

    template <class Orders> void orders()
    {
        each(scan(Orders::by_internal_number()),
            [](Look& look, const auto& head) { OrderLook<Orders>(look, head[any_card::number]).verify(); });
    }
    template <class Orders> void articles()
    {
        // Paid goods concern customers only, so purchase orders don't read the documents. An
        // earlier failure isn't overwritten.
        if (const Result read = Orders::purchases ? Result() : paid.follow(); result.ok() && !read.ok())
            result = read;
        each(scan(DBMG::by_code()), [&](Look& look, const auto& article) {
            const std::string code = article[DBMG::MGCD];
            // A document may have been written since the first look. If none was, this costs just
            // the reading of the status.
            if (look.is_exact && !Orders::purchases)
                look.note(paid.follow());
            verify_article<Orders>(look, code, Orders::purchases ? Dec() : paid[code]);
        });
    }

    Result result;  // the differences so far

private:
    void each(auto&& records, const auto& verify)
    {
        for (const auto& record : records) {
            if (result.ok() && !verification.goes_on())
                result = database::code::cancelled;
            if (!result.ok())
                return;
            Look first;
            verify(first, record);
            // A failed first look isn't final either: the second decides.
            if (!first.result.ok() || !first.differences.empty())
                look_again([&](Look& look) { verify(look, record); });
        }
        // A scan that broke off ends the loop like a complete one, so its result has to be asked
        // for.
        if (result.ok() && !records.result().ok())
            result = records.result();
    }

    // Others work meanwhile, so what seems to differ is looked at again while nobody can write.
    void look_again(const std::function<void(Look&)>& verify)
    {
        Look look {.is_exact = true, .corrects = verification.corrects};
        {
            // The block ends the transaction before the differences are told, so others don't wait
            // for the callback. After a failed look it ends without a commit.
            Transaction alone;
            verify(look);
            if (look.result.ok())
                look.note(alone.commit());
        }
        // With 3 differences so far and 2 more here the code becomes 5. A failure takes the place
        // of the count.
        result = look.result.ok() ? Result(result.code + static_cast<std::int32_t>(look.differences.size()))
                                  : look.result;
        // Told only after the commit has succeeded, so no correction is reported that wasn't kept.
        if (result.ok())
            std::ranges::for_each(look.differences, verification.differs);
    }

    const OrderVerification& verification;
    PaidPieces paid;
};

}

Result verifica_ordini(const OrderVerification& verification)
{
    Verifier verifier(verification);
    verifier.orders<rules::CustomerOrders>();
    verifier.orders<rules::PurchaseOrders>();
    if (verifier.result.ok())
        verification.articles_begin();
    // After a failure these calls change nothing: each leaves at its first record, and the result
    // stays.
    verifier.articles<rules::CustomerOrders>();
    verifier.articles<rules::PurchaseOrders>();
    return verifier.result;
}

}

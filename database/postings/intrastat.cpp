// Intrastat records follow the movement or the sales document that they were made of. One whose goods have
// left its row goes too: the next generation makes what is missing.
#include "database/postings/documents.h"
#include "database/postings/ledger.h"
#include "database/postings/movements.h"
#include "database/postings/stock.h"
#include "records/DBDI.h"
#include "records/DBMG.h"
#include "records/TBCM.h"
#include "records/TBTC.h"
#include "rules/awaited_vat.h"
#include "rules/declared_goods.h"
#include "rules/exchange_rates.h"
#include "rules/money.h"
#include "rules/shipping.h"

namespace database {

using rules::Dec;
using rules::LireEuro;

namespace {

// One row of a paper, as far as a declaration depends on it. Equality compares the amount as
// written and the rates separately, so a new exchange rate alone makes the row count as changed.
struct Goods {
    std::string article;
    Dec pieces;
    LireEuro amount;
    rules::ExchangeRates exchange {};  // of a document in another currency

    LireEuro value() const { return do_changeval(exchange, amount); }
    bool operator==(const Goods& other) const
    {
        return article == other.article && pieces == other.pieces && amount == other.amount
            && exchange.rates == other.exchange.rates;
    }
};

// What a paper declares, at one moment. A default one, with number 0 and no rows, stands for a
// paper that is absent or declares nothing, and two such are equal. The order of the rows counts,
// because the records refer to them by position.
struct Source {
    std::int32_t number = 0;
    DayNumber date = 0;
    std::string party;
    std::vector<Goods> rows;
    int section = DBDI::sales;  // 0: a movement that declares nothing
    bool operator==(const Source&) const = default;
};

// Why and how the goods travel.
struct Journey {
    std::string causal;
    std::string delivery_terms;
    int transport_mode = 0;
    bool operator==(const Journey&) const = default;
};

// Pieces come from one quantity field and the amount from another times the price, so the two can
// change separately. Rows keep the card's order, and the section stays at its default until a
// caller sets another.
template <class Head, class Row>
Source source_of(const WholeCard<Head, Row>& card, const auto& date, const auto& party, const auto& article,
    const auto& pieces, const auto& quantity, const auto& price)
{
    Source source {card.number(), card.head[date], card.head[party], {}};
    for (const auto& row : card.rows)
        source.rows.push_back({row[article], row[pieces], row[quantity].at(row[price])});
    return source;
}

}

// Month, quarter and year are stored beside the date and have to change with it. The quarter
// rounds up in whole numbers: March gives 5 / 3 = 1, April 6 / 3 = 2, December 14 / 3 = 4.
static void set_date(Record<DBDI::Stored>& record, DayNumber date)
{
    const CalendarDate day = calendar_date(date);
    record.set(DBDI::date, date)
        .set(DBDI::month, day.month)
        .set(DBDI::quarter, (day.month + 2) / 3)
        .set(DBDI::year, day.year);
}

// What somebody has typed changes in proportion.
static LireEuro followed(const LireEuro& declared, const LireEuro& was, const LireEuro& is)
{
    // A figure equal to the former value was not typed over and takes the new one outright. So
    // does any figure when the former value was zero, which allows no proportion. Otherwise 110
    // declared for goods of 100 becomes 220 when they rise to 200.
    if (declared == was || rules::in_account_currency(was).sign() == 0)
        return is;
    return rules::in_both(rules::share(rules::in_account_currency(declared), rules::in_account_currency(is),
        rules::in_account_currency(was)));
}

static void follow_goods(Books& books, Record<DBDI::Stored>& record, const Goods& was, const Goods& is)
{
    for (const auto& field : {DBDI::value, DBDI::statistical_value})
        record.set(field, followed(record[field], was.value(), is.value()));
    const auto article = books.find(DBMG::by_code(is.article));
    const Dec weight = article ? rules::weight_of_piece(*article) : Dec();
    // The mass follows only if it is still weight times the former pieces. With 2.5 a piece and 4
    // pieces becoming 6, a mass of 10 turns into 15, while a typed 12 stays. One weight serves
    // both sides, since `places_now` pairs only rows of the same article. Without an article's
    // card the weight is zero and the mass stays as it is.
    if (record[DBDI::mass] == weight.times(was.pieces, weight.decimals()))
        record.set(DBDI::mass, weight.times(is.pieces, weight.decimals()));
}

static void follow_party(
    Books& books, Record<DBDI::Stored>& record, const std::string& was, const std::string& is)
{
    // Builds what a record would have from this party alone, so that the shared `follow` can tell
    // figures taken from the card from typed ones. An unknown code gives an empty record.
    const auto described = [&](const std::string& code) {
        Record<DBDI::Stored> from_party;
        if (const auto party = books.find(DBCF::by_code(code)))
            from_party.set(DBDI::party, code)
                .set(DBDI::country, (*party)[DBCF::CFCI])
                .set(DBDI::destination, (*party)[DBCF::CFCI])
                .set(DBDI::provenance, (*party)[DBCF::CFCI])
                .set(DBDI::vat_number, (*party)[DBCF::CFPI]);
        return from_party;
    };
    const auto before = described(was);
    const auto after = described(is);
    // The party's country was put in both destination and provenance, but only the one that
    // belongs to the record's section is followed; the other is left alone.
    follow(record, before, after, DBDI::party, DBDI::country, DBDI::vat_number,
        record[DBDI::section] == DBDI::sales ? DBDI::destination : DBDI::provenance);
}

// Of each former row: where its goods stand now, also when others were put before them or taken out. The end
// of the rows: nowhere. Goods that are as they were choose first.
static std::vector<std::size_t> places_now(const std::vector<Goods>& was, const std::vector<Goods>& is)
{
    // `is.size()` marks a row without a place. Take rows A 5 and A 3, of which only A 3 remains:
    // the first pass gives it to the second old row, and the first finds nothing. By article alone
    // the first would have taken it, and the wrong record would go. `taken` keeps two old rows
    // from sharing a place.
    std::vector<std::size_t> places(was.size(), is.size());
    std::vector<bool> taken(is.size());
    for (const bool unchanged : {true, false})
        for (std::size_t old = 0; old < was.size(); ++old)
            for (std::size_t now = 0; now < is.size() && places[old] == is.size(); ++now)
                if (!taken[now] && (unchanged ? is[now] == was[old] : is[now].article == was[old].article)) {
                    places[old] = now;
                    taken[now] = true;
                }
    return places;
}

// Its day may have been changed by hand.
static void follow(Books& books, const Source& was, const Source& is, const KeyValue<DBDI::Stored>& records,
    const auto& place)
{
    // Number 0 means that the paper is new or declared nothing before, so there are no records of
    // its own to follow; going on would look them up under a key without a source.
    if (was.number == 0 || was == is)
        return;
    const std::vector<std::size_t> places = places_now(was.rows, is.rows);
    for (auto& record : books.all(records)) {
        // Records count rows from 1. A place of 0 becomes a huge unsigned number here and so fails
        // the range test below, which must come before `places[row]` is read.
        const auto row = static_cast<std::size_t>(record[place] - 1);
        // A deleted paper, or one that no longer declares, arrives with no rows, so each of its
        // records is removed here. A change of section removes them too, even where the goods are
        // the same.
        if (is.section != was.section || row >= places.size() || places[row] == is.rows.size()) {
            books.remove(record);
            continue;
        }
        record.set(place, static_cast<int>(places[row]) + 1);
        follow_goods(books, record, was.rows[row], is.rows[places[row]]);
        if (is.party != was.party)
            follow_party(books, record, was.party, is.party);
        if (is.date != was.date && record[DBDI::date] == was.date)
            set_date(record, is.date);
        books.write(record);
    }
}

static void follow_journey(
    Books& books, const Journey& was, const Journey& is, const KeyValue<DBDI::Stored>& records)
{
    if (was == is)
        return;
    // The codes are translated as a generated record would have them. Two causals of the same
    // nature therefore leave the nature unchanged, and a code that isn't in its table leaves its
    // field empty.
    const auto described = [&](const Journey& journey) {
        Record<DBDI::Stored> record;
        if (const auto causal = books.find(TBCM::by_code(journey.causal)))
            record.set(DBDI::nature, (*causal)[TBCM::CMnt]);
        if (const auto terms = books.find(TBTC::by_code(journey.delivery_terms)))
            record.set(DBDI::delivery_terms, (*terms)[TBTC::TCin]);
        return record.set(DBDI::transport_mode, journey.transport_mode);
    };
    const auto before = described(was);
    const auto after = described(is);
    for (auto& record : books.all(records)) {
        follow(record, before, after, DBDI::nature, DBDI::delivery_terms, DBDI::transport_mode);
        books.write(record);
    }
}

// The next generation looks again at goods that have changed, also when their period is done.
void post_declared_movement(Books& books, const StockMovement* before, StockMovement* after)
{
    const auto source = [&](const StockMovement* movement) -> Source {
        if (!movement || !movement->head[DBMV::intra_eu])
            return {};
        Source made = source_of(*movement, DBMV::date, DBMV::party, DBRM::article, DBRM::fiscal_quantity,
            DBRM::quantity, DBRM::unit_value);
        // A movement in section 0 still keeps its number and rows. When one that was declared
        // falls to 0, `follow` thus sees another section and removes its records.
        made.section = rules::section_of_declared_goods(
            movement->head, read_causal(books, movement->head[DBMV::causal]));
        return made;
    };
    const Source was = source(before);
    const Source is = source(after);
    follow(books, was, is, DBDI::by_source(0, was.number), DBDI::movement_row);
    const auto journey = [](const StockMovement& movement) -> Journey {
        return {movement.head[DBMV::causal], movement.head[DBMV::delivery_terms],
            movement.head[DBMV::transport_mode]};
    };
    // Runs after `follow`, so it reads the records that are left, with their changes, and adds its
    // own. A new or deleted movement has no second journey to compare.
    if (before && after)
        follow_journey(books, journey(*before), journey(*after), DBDI::by_source(0, before->number()));
    // `is` has rows only if `after` exists, which makes the access below valid. A change in the
    // journey alone doesn't set the flag.
    if (!is.rows.empty() && !(was == is))
        after->head.set(DBMV::undeclared);
}

void post_declared_document(Books& books, const SalesDocument* before, SalesDocument* after)
{
    const auto source = [&](const SalesDocument* document) -> Source {
        if (!document || !document->head[DBDF::intra_eu])
            return {};
        const int sign
            = rules::sign_of_declared_goods(document->head, read_causal(books, document->head[DBDF::causal]));
        // Sign 0 gives an empty source, so a document whose causal comes to declare nothing loses
        // its records.
        if (sign == 0)
            return {};
        Source made = source_of(*document, DBDF::date, DBDF::party, DBRI::article, DBRI::fiscal_quantity,
            DBRI::quantity, DBRI::net_price);
        for (Goods& goods : made.rows) {
            // Negated figures let a change of sign pass through the same proportion: a value of
            // 100 becomes -100, and a typed 110 becomes -110. This rebuilds the whole `Goods`, so
            // the rates must be set after it.
            if (sign < 0)
                goods = {goods.article, -goods.pieces, -goods.amount};
            if (rules::is_foreign(document->head[DBDF::currency]))
                goods.exchange = {{document->head[DBDF::lire_rate], document->head[DBDF::exchange_rate]}};
        }
        return made;
    };
    const Source was = source(before);
    const Source is = source(after);
    follow(books, was, is, DBDI::by_source(was.number, 0), DBDI::document_row);
    const auto journey = [](const SalesDocument& document) -> Journey {
        return {document.head[DBDF::causal], document.head[DBDF::delivery_terms],
            document.head[DBDF::transport_mode]};
    };
    if (before && after)
        follow_journey(books, journey(*before), journey(*after), DBDI::by_source(before->number(), 0));
    if (!is.rows.empty() && !(was == is))
        after->head.set(DBDF::undeclared);
}

}

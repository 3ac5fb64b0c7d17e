/*
 * Lets the user tick open rows of a customer's orders and puts them into a new document or
 * warehouse movement. evade_order reads the orders, flattens them into entries and shows these in
 * a dialog, which ticks them in place. After the dialog it reads the orders again and carries the
 * ticks over; if something ticked has changed, the list is shown once more, otherwise the rows are
 * handed over order by order. Entries hold plain pointers into the OpenOrders they were made from,
 * so both have to be replaced together.
 */
#include "norvo/orders/evasion_window.h"

#include "common/errors-sales.h"
#include "common/orders.h"
#include "database/records.h"
#include "database/transaction.h"
#include "norvo/cards/card_window.h"
#include "norvo/cards/list_dialog.h"
#include "norvo/cards/opening.h"
#include "norvo/orders/open_rows.h"
#include "norvo/prints/selection.h"
#include "norvo/sales/document_card.h"
#include "norvo/session/alerts.h"
#include "norvo/session/company_records.h"
#include "norvo/trade/letter.h"
#include "norvo/warehouse/movement_card.h"
#include "norvo/warehouse/movement_from_orders.h"
#include "panels/OREV.h"

#include <limits>

namespace norvo {

namespace {

// A line of the list: an order's title, or one of its rows.
struct Entry {
    // Points to an element of the vector that entries_of was given; that vector must outlive the
    // entry and must not grow.
    const OpenOrderRows* order;
    const OpenOrderRow* row;
    // On a title or a description this is just a mark in the list: choose_rows and hand_over count
    // article rows alone.
    bool chosen;

    bool is_article() const { return row && !rules::is_description(row->row[DBRO::article]); }
    int place() const { return row ? row->row[DBRO::row] : 0; }  // in the order; 0 the title
    rules::Dec open() const { return rules::open_in_row<Selling>(row->row).typed(); }
};

std::string in_words(const rules::RowQuantity& quantity)
{
    return figure_in_words(quantity.typed().at(rules::settings().quantity_decimals));
}

class EvasionDialog final : public ListDialog {
public:
    explicit EvasionDialog(std::span<Entry> entries)
        : ListDialog(id("LIST"), Purpose::change)
        , entries(entries)
    {
    }

private:
    // The list counts its rows from 1, the entries count from 0; first_row adds the 1 again.
    Entry& entry(int row) const { return entries[static_cast<std::size_t>(row) - 1]; }

    static ListRow title(OrderHead order)
    {
        return {
            {"", "Ordine " + std::to_string(order[DBOR::number]), "del " + day_in_words(order[DBOR::date])}};
    }
    static ListRow line(const Entry& entry)
    {
        if (!entry.row)
            return title(entry.order->head);
        const auto& row = entry.row->row;
        if (!entry.is_article())
            return {{"", "", row[DBRO::description]}};
        // The nine cells stand in the order of the columns in source(), so a change in one place
        // needs the same change in the other. A row without a stock figure shows an empty cell,
        // not a zero.
        return {{entry.chosen ? "sì" : "no", entry.row->code, row[DBRO::description],
            day_in_words(row[DBRO::delivery_date]), row[DBRO::unit], in_words(row[DBRO::quantity]),
            in_words(row[DBRO::evaded]), in_words(rules::open_in_row<Selling>(row)),
            entry.row->available ? in_words(rules::unit_of<Selling>(row).holding(*entry.row->available))
                                 : ""}};
    }
    ListSource source() override
    {
        return {.columns = {{.title = "Evadi", .width = 5, .ticks = true}, {"Codice", 11},
                    {"Descrizione", 20}, {"Consegna", 8}, {"U.m.", 3}, {"Ordinata", 8, true},
                    {"Evasa", 6, true}, {"Da evadere", 9, true}, {"Giacenza", 9, true}},
            .row = [this](int row) { return line(entry(row)); },
            .tick_clicked = [this](int row, int) { toggle(row), redraw(); }};
    }
    void chosen(int) override { accept(); }
    int rows() const override { return static_cast<int>(entries.size()); }
    std::string name(int row) const override { return entry(row).row ? entry(row).row->code : ""; }
    int first_row() const override  // the title of what is ticked, which other orders may stand before
    {
        const auto ticked = std::ranges::find_if(entries, &Entry::chosen);
        if (ticked == entries.end())
            return 1;
        // entries_of puts a title before its rows, so the first entry with this order is the
        // title. Found at index 4, it is row 5 of the list.
        const auto heading = std::ranges::find(entries, ticked->order, &Entry::order);
        return static_cast<int>(heading - entries.begin()) + 1;
    }

    void toggle(int row) override
    {
        // A copy, because the loop changes the clicked entry as well. Through a reference,
        // used.chosen would flip on the way, and the entries after it would get the opposite tick.
        const Entry used = entry(row);
        if (used.row && !used.is_article())
            return platform::beep();
        for (Entry& other : entries) {
            // A title passes its new state to its whole order, descriptions included. An article
            // row changes alone, and its title keeps the tick it had.
            if (used.row ? other.row == used.row : other.order == used.order)
                other.chosen = !used.chosen;
        }
    }

    // A view of the caller's entries: the ticks outlive the dialog, so choose_rows can open a new
    // one and show them again.
    const std::span<Entry> entries;
};

}

// What the order's customer is waiting for, as it is at this moment.
struct OpenOrders {
    Found<DBOR::Stored> own;
    std::vector<OpenOrderRows> orders;
};

static Result check_evasion(const Found<DBOR::Stored>& order)
{
    if (!order)
        return order.result;
    if (!order[DBOR::confirmed])
        return refusal::order_not_confirmed;
    return order[DBOR::fully_evaded] ? refusal::order_delivered : 0;
}

static Result read_open_orders(std::int32_t internal_number, OpenOrders& open)
{
    Transaction exact;  // no copy from before a colleague's delivery
    open = {find_record(DBOR::by_internal_number(internal_number)), {}};
    Result result = check_evasion(open.own);
    if (result.ok())
        result = righe_altri_ord(open.own[DBOR::party], open.orders);
    if (result.ok() && open.orders.empty())
        result = refusal::nothing_to_deliver;
    // The commit is made whether or not a check has refused, so that both ways end the transaction
    // alike. Its own result counts only if nothing was refused before it.
    const Result read = exact.commit();
    return tell_failure(result.ok() ? read : result, MGetString(text_id::ORNE));
}

// What is due by now, or else the next delivery; a company may want all of it at once.
static DayNumber last_day_proposed(const OpenOrderRows& order)
{
    // Stays as it is when no row has a positive open quantity, so an order that only takes goods
    // back is proposed whole.
    DayNumber next = std::numeric_limits<DayNumber>::max();
    if (company_status()[SYST::proposes_all_rows])
        return next;
    for (const OpenOrderRow& open : order.rows)
        if (rules::open_in_row<Selling>(open.row).sign() > 0)  // what comes back goes with the others
            next = std::min(next, open.row[DBRO::delivery_date]);
    // With day 100 proposed and rows due on 90 and 120, next is 90 and the answer 100: the first
    // row is proposed. With rows due on 110 and 120 the answer is 110, so that the next delivery
    // is still offered.
    return std::max(next, proposed_date());
}

static std::vector<Entry> entries_of(std::span<const OpenOrderRows> orders, std::int32_t own)
{
    std::vector<Entry> entries;
    for (const OpenOrderRows& order : orders) {
        const DayNumber last_day = last_day_proposed(order);
        const auto is_proposed = [&](const OpenOrderRow& open) {
            // Rows of the customer's other orders are listed but start without a tick, whatever
            // their date.
            return order.number() == own && open.row[DBRO::delivery_date] <= last_day;
        };
        entries.push_back({&order, nullptr, std::ranges::all_of(order.rows, is_proposed)});
        for (const OpenOrderRow& row : order.rows)
            entries.push_back({&order, &row, is_proposed(row)});
    }
    return entries;
}

// For each place in the order its place now, or -1: that of the title, 0, and those of the rows, from 1.
static std::vector<int> places_now(const OpenOrderRows& order, std::span<const Entry> now)
{
    const auto same
        = std::ranges::find(now, order.number(), [](const Entry& entry) { return entry.order->number(); });
    // The order is no longer among the open ones. The vector still needs a place for the title and
    // for each row, since keep_ticks indexes it with the old places.
    if (same == now.end())
        return std::vector(order.traits.size() + 1, -1);
    std::vector<int> places {0};
    // The indices count from 0, the places from 1. If the second of three rows has gone, the
    // indices 0, -1, 1 make the places 0, 1, -1, 2.
    for (const int index : rules::follow_rows(order.traits, same->order->traits))
        places.push_back(index < 0 ? -1 : index + 1);
    return places;
}

// Ticks what was ticked before, wherever it stands now. False: some of that is gone, or has another quantity
// to evade.
static bool keep_ticks(std::span<const Entry> before, std::span<Entry> now)
{
    // Takes away what entries_of has just proposed, or rows that the user had unticked would come
    // back.
    for (Entry& entry : now)
        entry.chosen = false;
    bool is_as_ticked = true;
    const OpenOrderRows* order = nullptr;
    std::vector<int> places;
    for (const Entry& ticked : before) {
        // The places are worked out anew when the order changes, which relies on the entries of an
        // order standing together. The null start makes the first entry do it too.
        if (std::exchange(order, ticked.order) != ticked.order)
            places = places_now(*order, now);
        if (!ticked.chosen)
            continue;
        const auto same = std::ranges::find_if(now, [&](const Entry& entry) {
            // A place of -1 matches nothing, since titles have 0 and rows count from 1.
            return entry.order->number() == order->number() && entry.place() == places[ticked.place()];
        });
        if (same != now.end())
            same->chosen = true;
        // Titles and descriptions may vanish without a new question. A ticked article must still
        // be there with the same open quantity: 5 ticked and 3 open now sends the user back to the
        // list.
        is_as_ticked &= !ticked.is_article() || (same != now.end() && same->open() == ticked.open());
    }
    return is_as_ticked;
}

// False: he has left.
static bool choose_rows(std::span<Entry> entries)
{
    const auto is_chosen = [](const Entry& entry) { return entry.chosen && entry.is_article(); };
    while (EvasionDialog(entries).run(OREV::window, MGetString(text_id::OREV))) {
        if (std::ranges::any_of(entries, is_chosen))
            return true;
        GenericAlert("Scegli almeno una riga.", 1, id("cont"));
    }
    return false;
}

static bool is_writing(Code archive)
{
    const CardWindow* const window = open_card_window(*getnamedarchinfo(archive));
    return window && window->card.state() != CardState::viewing;
}

static MovementCard* new_unload()
{
    const archinfo& archive = *getnamedarchinfo(DBMV::code);
    // When several orders are evaded into a movement, the card opened for the first is already
    // being written when the next one comes. It is used again, so the rows meet in one movement.
    if (!is_writing(DBMV::code)) {
        if (!permitted_on_member(archive.definition->card_member, right::create))
            return nullptr;
        open_form(archive);
        if (CardWindow* const window = open_card_window(archive)) {
            window->show_new();
            window->choose_type(DBMV::unload);
        }
    }
    // Looked up again, because the form may not have opened. The state is checked before the cast,
    // so a movement that is being changed rather than added gets no rows.
    CardWindow* const window = open_card_window(archive);
    return window && window->card.state() == CardState::adding
        ? static_cast<MovementCard*>(window->card.logic.get())
        : nullptr;
}

static void into_movement(OrderHead order, std::span<const OpenOrderRow* const> rows)
{
    MovementCard* const card = new_unload();
    if (!card)
        return;
    std::vector<WantedRow> wanted;
    for (const OpenOrderRow* open : rows)
        wanted.push_back({open->row[DBRO::row], rules::open_in_row<Selling>(open->row)});
    ignore(tell_failure(list_2_mov(*card, order[DBOR::internal_number], wanted), MGetString(text_id::ORNE)),
        "it has been told");
    card->rows().settle();
}

// The rows of a whole order join those that were typed before.
static void into_document(const OpenOrderRows& order, std::span<const OpenOrderRow* const> rows)
{
    // Descriptions are left out here as in hand_over; counted in, they would keep an order that
    // has one from ever passing as whole.
    const auto articles = std::ranges::count_if(
        order.rows, [](const OpenOrderRow& open) { return !rules::is_description(open.row[DBRO::article]); });
    std::vector<RowToDeliver> wanted;
    for (const OpenOrderRow* open : rows)
        wanted.push_back({open->row[DBRO::row], {}, {}});
    // An empty span stands for the whole order. Of three articles and a description, three ticked
    // rows give the empty span, two ticked rows are passed by name.
    list_2_df(order.head, std::ssize(wanted) == articles ? std::span<RowToDeliver>() : wanted);
}

static void hand_over(const OpenOrderRows& order, std::span<const Entry> entries, std::int32_t evasion)
{
    std::vector<const OpenOrderRow*> rows;
    for (const Entry& entry : entries) {
        // Orders are compared by address, so the order must be an element of the very vector that
        // the entries were made from.
        if (entry.order == &order && entry.chosen && entry.is_article())
            rows.push_back(entry.row);
    }
    // An order with nothing chosen must stop here, since into_movement would open a card for it.
    if (!rows.empty())
        evasion == DBOR::into_document ? into_document(order, rows) : into_movement(order.head, rows);
}

// A card that is only looked at stands in nobody's way.
bool is_evading()
{
    return is_writing(DBDF::code) || is_writing(DBMV::code);
}

void evade_order(std::int32_t internal_number)
{
    if (is_evading()) {
        GenericAlert(MGetString(text_id::AOIE), 1, id("cont"));
        return;
    }
    OpenOrders open;
    if (!read_open_orders(internal_number, open).ok())
        return;
    std::vector<Entry> entries = entries_of(open.orders, internal_number);
    // The list is skipped only if every entry is proposed. As rows of other orders start unticked,
    // one such row is enough to bring the list up.
    bool is_chosen
        = company_status()[SYST::proposes_all_rows] && std::ranges::all_of(entries, &Entry::chosen);
    while (!is_chosen) {
        OpenOrders now;
        // The orders may have changed while the list was open, so they are read and checked again
        // before the ticks are used.
        if (!choose_rows(entries) || !read_open_orders(internal_number, now).ok())
            return;
        std::vector<Entry> ticked = entries_of(now.orders, internal_number);
        is_chosen = keep_ticks(entries, ticked);
        if (!is_chosen)
            GenericAlert(
                "Gli ordini sono cambiati nel frattempo: controlla le righe segnate.", 1, id("cont"));
        // The ticked entries point into now.orders. Moving the vector hands over its buffer, so
        // they stay valid, where a copy would leave them pointing at the old one. Until the next
        // line has run, the former entries point at freed rows and must not be read.
        open = std::move(now);
        entries = std::move(ticked);
    }
    // Its own head becomes that of the new card.
    const auto is_own = [&](const OpenOrderRows& order) { return order.number() == internal_number; };
    // Two passes put the starting order first and keep the others in the order they were read. Its
    // kind of evasion holds for them all, whatever their own heads say.
    for (const bool first : {true, false}) {
        for (const OpenOrderRows& order : open.orders) {
            if (is_own(order) == first)
                hand_over(order, entries, open.own[DBOR::evasion]);
        }
    }
}

}

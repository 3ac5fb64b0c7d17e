// What is typed into the rows of a trade's card.
#include "norvo/trade/trade_card.h"

#include "common/documents.h"
#include "common/errors-sales.h"
#include "common/errors-warehouse.h"
#include "common/errors.h"
#include "database/network/watched.h"
#include "database/records.h"
#include "norvo/cards/card_window.h"
#include "norvo/prints/selection.h"
#include "norvo/session/alerts.h"
#include "norvo/session/buttons.h"
#include "norvo/session/company_records.h"
#include "norvo/session/program_options.h"
#include "norvo/session/unattended.h"
#include "norvo/trade/alternative_articles.h"
#include "norvo/trade/article_units.h"
#include "norvo/trade/discount_classes.h"
#include "norvo/trade/kit_window.h"
#include "norvo/trade/kits.h"
#include "norvo/trade/letter.h"
#include "norvo/trade/missing_rates.h"
#include "norvo/trade/returned_goods.h"
#include "norvo/trade/row_details.h"
#include "norvo/trade/sale_prices.h"
#include "norvo/trade/stock_tables.h"
#include "norvo/trade/trade_head.h"
#include "norvo/trade/trade_rows.h"
#include "records/TBAI.h"

namespace norvo {

using rules::Dec;

// As it was when it was shown last.
struct ShownRow {
    // Filled by `note_shown` and empty until then. `rework`, `follow_side` and `take_out_texts`
    // read the emptiness as "new row", so whoever pads or changes it works on a copy.
    std::vector<std::byte> bytes;
};

// With the terms of its order, before another article was typed over it, and the head that it was in.
struct AgreedRow {
    // `head` is a copy of `followed` from when the row was replaced. `is_agreed_for_head` compares
    // its party, currency and rates with today's before these bytes may come back.
    std::vector<std::byte> bytes, head;
    // Tells `take_agreed_row` whether to put the article's texts below the row again. A row that
    // came without them returns without them.
    bool had_texts = false;  // of its article
};

// What was typed with VAT, and the price that it has made.
struct PriceWithVat {
    // While the row's price still equals `made`, it comes from `typed` and can be worked out again
    // at another rate. Any other price ends that.
    rules::LireEuro typed, made;
};

// The VAT code comes after the price. An exemption takes the VAT off what was typed.
static void take_price_at_other_rate(Row& row, TradeRow typed)
{
    // Typed 122 at 22% has made 100. With a code of 10% the price is worked out from 122 again,
    // giving about 110,91, and not from the rounded 100. Nothing was typed with VAT where `typed`
    // is zero.
    PriceWithVat& price = row.extra<PriceWithVat>();
    if (price.typed == rules::LireEuro() || typed[&OfRow::price] != price.made)
        return;
    // Read from the code's own record, because the rule of the VAT code has just emptied the rate
    // in the row.
    const Dec rate = find_record(TBAI::by_code(typed[&OfRow::vat_code]))[TBAI::rate];
    // Without a rate the price stays as it was made, 100 in that example, so the VAT is off for an
    // exemption too.
    if (rate.sign() > 0)
        typed.set(&OfRow::price, rules::price_without_vat(price.typed, rate));
    // Noted again so that a further change of code still finds the two equal and starts from the
    // typed figure once more.
    price.made = typed[&OfRow::price];
}

// Binds the fields of a row to the methods below. A handler answers 0 to accept, or the code of a
// refusal or warning. The lambdas outlive this call, so they capture `this` and copies, not the
// local references.
void TradeCard::row_rules(RowRules& table)
{
    const OfRow& field = trade.fields.row;
    // The common path of a typed figure: `first` notes or adapts it, then the row is worked out
    // and shown. A field of no length is one that this card lacks, and gets no rule.
    const auto on_change = [&](const Field& typed, std::function<void(Row&)> first) {
        if (typed.length == 0)
            return;
        table.changed(typed, [=, this](Row& row) {
            if (first)
                first(row);
            // Has to precede `show_row`, which overwrites the bytes in `ShownRow` that `rework`
            // and `first` compare with.
            rework(row);
            show_row(row);
            return 0;
        });
    };
    // The code is already blank here, so `take_out_texts` finds the article in what was shown
    // last. The rule stands before the one that clears the row.
    table.changed(field.article, [this](Row& row) {
        if (row.blank(trade.fields.row.article))
            take_out_texts(row);
        return 0;
    });
    table.clears(field.article).discount(field.discount);
    table.changed(field.article, [this](Row& row) { return article_typed(row); });
    table.changed(field.description, [this](Row& row) {
        // A description typed into a blank row turns it into a text row; in a row that has
        // something already it is just another description. No amount depends on it, so the row
        // isn't reworked.
        if (const TradeRow typed = trade_row(row); is_blank(typed) && !typed[&OfRow::description].empty())
            make_description(typed, typed[&OfRow::description]);
        show_row(row);
        return 0;
    });
    table.test(
        field.unit,
        [this](Row& row) {
            // Texts have no article and may carry any unit.
            const Article* const article = trade.article_of(trade_row(row));
            return !article || has_unit(units_of(*article), trade_row(row)[&OfRow::unit]);
        },
        refusal::unit_not_of_article);
    on_change(field.unit, [this](Row& row) { unit_typed(row); });
    on_change(field.quantity, [this](Row& row) { quantity_typed(row); });
    on_change(field.price, [this](Row& row) { price_typed(row); });
    on_change(field.discount, [this](Row& row) { note_typed_terms(trade_row(row), row_term::discount); });
    on_change(field.vat_code, [this](Row& row) {
        // The rate belongs to the former code. It is emptied before the price is adapted, so that
        // nothing goes on working with the old one.
        trade_row(row).set(&OfRow::vat_rate, {});
        note_typed(trade_row(row), row_term::vat_code);
        take_price_at_other_rate(row, trade_row(row));
    });
    // People have a window for these; files type them here.
    if (field.account.length > 0)
        table.changed(
            field.account, [this](Row& row) { return refusal_of_account(trade_row(row)[&OfRow::account]); });
    if (field.agreement.length > 0)
        table.changed(field.agreement, [this](Row& row) {
            return refusal_of_agreement(trade, trade_row(row), trade_row(row)[&OfRow::agreement]);
        });
    on_change(field.account, [this](Row& row) { note_typed(trade_row(row), row_term::account); });
    on_change(field.agent, [this](Row& row) { note_typed(trade_row(row), row_term::agent); });
    on_change(field.cost, [this](Row& row) { note_typed(trade_row(row), row_term::cost); });
    on_change(field.surcharge, {});
    on_change(field.agreement, [this](Row& row) {
        // A copy, because the padding must not reach `ShownRow`: an empty one there tells `rework`
        // that the row is new.
        std::vector<std::byte> before = row.extra<ShownRow>().bytes;
        before.resize(trade_row(row).bytes.size());  // a new row had none
        agreement_given(trade, trade_row(row), TradeRow(trade.fields.row, before)[&OfRow::agreement]);
    });
    table.editable({field.unit, field.quantity, field.price, field.discount, field.vat_code},
        [this](const Row& row) { return !is_blank(trade_row(row)); });
    // Return goes past a text, which the next article would replace.
    constexpr FieldId whole_row = 0;
    table.editable({whole_row},
        [this](const Row& row) { return is_blank(trade_row(row)) || is_article(trade_row(row)); });
    // The comma drops the answer of `take_out_texts`, so taking texts out can't be mistaken for a
    // refusal to remove the row.
    table.removing([this](Row& row) { return take_out_texts(row), 0; });
    table.brought_back([this](Row& row) { agreed_row_is_back(row); });
    table.shown([this](Row& row) { note_shown(row); });
    table.entered([this](Row& row) { show_stock(row); });
    table.after_change([this] { rows_changed(); });
    table.saving(field.quantity, [this](Row& row) {
        const TradeRow typed = trade_row(row);
        // Texts may stay without a quantity; just a row with an article gets the warning.
        return is_article(typed) && typed[&OfRow::quantity].sign() == 0 ? warning::row_without_quantity : 0;
    });
    table.saving(field.vat_code, [this](Row& row) {
        const TradeRow typed = trade_row(row);
        // A row that amounts to nothing, such as a plain text, needs no VAT code. With a net
        // amount, the VAT on it would be missing.
        const bool is_lost
            = typed[&OfRow::vat_code].empty() && row_amounts(price_of(typed)).net != rules::LireEuro();
        return is_lost ? warning::amount_without_vat_code : 0;
    });
    table.saving(field.discount, [this](Row& row) {
        const rules::RowValues values = row_amounts(price_of(trade_row(row)));
        // Compares signs, so that goods coming back are treated alike. Gross 100 and net -5 give
        // -1 and the warning; gross -100 and net -90 give 1 and pass; a full discount gives 0 and
        // passes too.
        const int gross = in_account_currency(values.gross).sign();
        return gross * in_account_currency(values.net).sign() < 0 ? warning::discount_above_amount : 0;
    });
}

// A row that was never shown has nothing to be compared with and is worked out from scratch. Any
// other is handed over together with its former state, so it must be called before `note_shown`.
void TradeCard::rework(Row& row)
{
    if (std::vector<std::byte>& before = row.extra<ShownRow>().bytes; before.empty())
        scrivo_rigastato(trade, trade_row(row));
    else
        rework_row(trade, trade_row(row), {trade.fields.row, before});
}

// New rows are in the currency of the others, also while the head's has no rate yet.
std::int32_t TradeCard::make_rows(const std::function<void()>& work)
{
    // The whole head is put back afterwards, so `work` may read it but whatever it writes into it
    // is lost. `priced_head` must not be longer than `head_bytes`.
    const std::vector<std::byte> own = head_bytes;
    std::ranges::copy(priced_head(), head_bytes.begin());
    // The answer is about reading alone, as `work` returns nothing. Callers pass other refusals
    // out through captured variables, as `take_article` does with `lacks_price`.
    const std::int32_t unread = database::watched([&] { return work(), 0; });
    std::ranges::copy(own, head_bytes.begin());
    return unread;
}

// Runs after the change of a row. Weight, parcels and transport are in the head, so `follow_rows`
// goes through `change_head`, which also brings totals and forms up to date.
void TradeCard::rows_changed()
{
    change_head([this] { follow_rows(); });
    show_stock(rows().current());
}

// Weight and parcels that were typed or stored stay until the rows give other ones than before, and so does
// transport that nobody has typed, or that was typed for the load that is copied.
void TradeCard::follow_rows()
{
    // Kept before the next calls write the rows' figures over it; what has to stay is copied back
    // from here.
    const std::vector<std::byte> typed = head_bytes;
    calc_pesocolli_scat(trade);
    if (!trade.fields.buys)
        df_upd_spese_trasporto(trade);
    // Has to be noted before typed figures are put back, or a typed one would pass for what the
    // rows gave. Rows give 12, somebody types 15: while the rows still give 12, 15 stays; once
    // they give 20, 20 takes its place.
    const std::vector<std::byte> before = std::exchange(worked_head, head_bytes);
    const OfHead& field = trade.fields.head;
    // At the first run there is nothing to compare with, so what the head has already, stored or
    // typed, stays.
    const auto stays
        = [&](const Field& figure) { return before.empty() || figure.is_same(before, head_bytes); };
    for (const Field& figure : std::initializer_list<Field> {field.weight, field.parcels})
        if (stays(figure))
            figure.copy(typed, head_bytes);
    // The rows give the same charge as the head has. Nothing is to be put back, and a mark that it
    // was typed stays.
    if (field.transport.is_same(typed, head_bytes))
        return;
    // A mark that came with a copy speaks of the original's load, so it doesn't protect the charge
    // here.
    const bool is_of_other_load = copied && is_copied(trade.head, transport_term);
    const bool is_typed = was_typed(trade.head, transport_term) && !is_of_other_load;
    // When none of these holds, the new charge of the rows stands and the mark goes, so that later
    // ones can replace it too.
    if (is_typed || stays(field.transport) || has_agreed_transport())
        field.transport.copy(typed, head_bytes);
    else
        forget_typed(trade.head, transport_term);
}

// Whoever empties what was typed has the charge that the rows give; who empties that charges none.
void TradeCard::transport_typed()
{
    // The head before this change tells the two cases apart. Typed 10 and now emptied: the charge
    // of the rows returns and the mark is dropped. Emptied once more, the former charge was no
    // typed one, so the zero stays.
    const TradeHead before(trade.fields.head, followed);
    if (trade.fields.buys || !charges_transport_by_rows() || has_agreed_transport()
        || trade.head[&OfHead::transport] != rules::LireEuro() || !was_typed(before, transport_term)
        || before[&OfHead::transport] == rules::LireEuro())
        return;
    // From here on the charge is the rows' own, and `follow_rows` may replace it when they change.
    forget_typed(trade.head, transport_term);
    df_upd_spese_trasporto(trade);
}

// ---- What is shown of a row

void TradeCard::show_row(Row& row)
{
    // First, because it works out the row's amount that is then shown. Afterwards the former state
    // of the row is gone, so all comparisons must be done by now.
    note_shown(row);
    row.show(trade.fields.row.article);
}

void TradeCard::show_rows()
{
    for (Row& row : rows())
        show_row(row);
}

// Goes from the last row up, so that `first_article` ends as the topmost one: with articles in
// rows 4 and 6 it is 6, then 4. Texts are passed over, and with no article among the new rows the
// caret stays.
void TradeCard::rows_added(int first)
{
    int first_article = 0;
    for (int number = rows().count(); number >= first; --number) {
        if (is_article(trade_row(rows()[number])))
            article_taken(rows()[first_article = number]);
    }
    show_rows();
    if (holder && first_article != 0)
        holder->go_to(trade.fields.row.quantity, first_article);
}

bool TradeCard::has_stock(const Row& row)
{
    const Article* const article = trade.article_of(trade_row(row));
    // A text has no article and therefore no stock.
    return article && (*article)[DBMG::kept_in_stock];
}

void TradeCard::show_stock(Row& row)
{
    const Article* const article = trade.article_of(trade_row(row));
    if (!article || own.on_hand.length == 0)
        return;
    // Purchases go into a deposit and sales come out of one, so the deposit whose stock matters is
    // at the other end of the move.
    const auto deposit = trade.fields.buys ? &OfHead::to_deposit : &OfHead::from_deposit;
    row.set(own.on_hand, stock_in(*article, trade.head[deposit]));
    // Committed and ordered pieces are figures of the article itself; of the three, the stock on
    // hand alone is looked up by deposit.
    row.set(own.committed, (*article)[DBMG::committed]);
    row.set(own.on_order, (*article)[DBMG::on_order]);
}

void TradeCard::tell(std::string_view text) const
{
    // This local `own` is the card's window and hides the member of that name, which holds the
    // fields of the forms. A card without a window says nothing.
    if (CardWindow* const own = window ? open_card_window(*archive) : nullptr)
        own->tell(text);
}

void TradeCard::show_next_step(Code object, int button) const
{
    if (CardWindow* const own = window ? open_card_window(*archive) : nullptr)
        own->show_next_step({object, button});
}

void TradeCard::follow_stock()
{
    // `stock_seen` stands for the state of the articles that the rows show; while that hasn't
    // moved, an idle turn costs no reading.
    if (!has_stock_moved(stock_seen))
        return;
    // Articles are read afresh here, so a pointer got from `trade` earlier must not be used past
    // this call.
    trade.read_again();
    show_stock(rows().current());
}

// The stock that is shown is one deposit's. Where others have more, the line says whose it is.
std::string TradeCard::about(const Row& row)
{
    // A row that is not filled has no line, and neither has one without both article and
    // description. Where just the description is missing, the article's code stands in for it.
    if (!row.filled())
        return {};
    const TradeRow shown = trade_row(row);
    const std::string description = shown[&OfRow::description];
    if (description.empty() && !is_article(shown))
        return {};
    std::string line = MGetString(text_id::RIGA,
        {std::to_string(row.number()), description.empty() ? shown[&OfRow::article] : description});
    const rules::LireEuro price = shown[&OfRow::price];
    // Told only where rounding hides something: 0,12345 in a column of two decimals shows 0,12,
    // and the line adds the exact price.
    if (const Dec exact = in_account_currency(price);
        exact != in_account_currency(rounded(price, rules::Figure::unit_price)))
        line += " · prezzo " + exact.text();  // its column has the company's decimals
    const Article* const article = trade.article_of(shown);
    // A box that isn't whole is told in pieces, with the unit of the article.
    if (article && is_broken_box(shown))
        line += " · " + figure_in_words(pieces_of(shown)) + " " + (*article)[DBMG::unit];
    // The search for an offer is left out where it couldn't change the row any more or doesn't
    // apply. A row whose terms were agreed elsewhere doesn't mention one either.
    const bool may_have_offer = article && !trade.fields.buys && archive->code != DBOF::code && !is_final();
    if (const std::string offer = may_have_offer ? offered_prices.in_words(trade.head, shown) : "";
        !offer.empty() && !keeps_terms(row))
        line += " · " + offer;
    const std::string deposit = trade.head[trade.fields.buys ? &OfHead::to_deposit : &OfHead::from_deposit];
    const bool is_part = article && own.on_hand.length != 0 && !deposit.empty()
        && stock_in(*article, deposit) != stock_in(*article, {});
    return is_part ? line + " · giacenza del deposito " + deposit : line;
}

void TradeCard::edit_row_details()
{
    // The number is kept beside the reference, because `edit` may read the card again; from then
    // on the row is looked up by its number.
    const Row& current = rows().current();
    const int number = current.number();
    const auto shown = current.values.data;
    const std::vector<std::byte> before(shown.begin(), shown.end());
    // The window works on this copy. The row itself stays untouched until the card can really be
    // edited and the stored row proves unchanged.
    std::vector<std::byte> edited = before;
    const Details use = lock_reason == 0 && may_write() ? Details::edited : Details::read;
    // The order counts: first the window, then `edit`, and `lock_reason` last, since starting to
    // edit may be what finds the card locked.
    if (!edit_details(trade, {trade.fields.row, edited}, totals, use) || !holder->edit() || lock_reason)
        return;
    // A card that was only looked at has been read again, and another may have changed it.
    if (number > rows().count()
        || !std::ranges::equal(rows().stored(rows()[number]),
            std::span(before).first(static_cast<std::size_t>(archive->row_length)))) {
        formalert(refusal::changed_by_another);
        return;
    }
    // The whole row is replaced, which the comparison above allows: nobody else's change can be
    // overwritten by it.
    rows()[number].assign(edited);
    show_row(rows()[number]);
}

// The right to modify concerns stored cards, so a new one isn't asked for it. Callers test
// `lock_reason` themselves.
bool TradeCard::may_write() const
{
    return card->is_new() || get_permission(archive->code, right::modify) != 0;
}

std::uint32_t TradeCard::possible_row_tools()
{
    // Text can be edited only in a card that may be written. Details open for any filled row,
    // since their window can also just be read.
    return button_bit(row_text, lock_reason == 0 && may_write())
        | button_bit(row_details, rows().current().filled());
}

void TradeCard::work_on_row(int tool)
{
    // Tested at the moment of use, so a tool that isn't possible for the current row ends in a
    // beep and changes nothing.
    if (!(possible_row_tools() & button_bit(tool)))
        platform::beep();
    else if (tool == row_text)
        edit_description();
    else
        edit_row_details();
}

bool TradeCard::row_tool_key(const platform::Event& event)
{
    using platform::Key;
    // Zero stands for any other key; the event is then left to whoever asked.
    const int tool = event.key == Key::f7 ? row_text : event.key == Key::f8 ? row_details : 0;
    if (tool == 0)
        return false;
    CardWindow* const own = open_card_window(*archive);
    if (tool == row_text)  // there is room for what the line had none for
        own->tell_at_cell(rows().current(), trade.fields.row.description, "");
    return own->used(row_tools, tool);
}

// An article's own description and the lines under it are edited line by line, other texts as a whole.
void TradeCard::edit_description()
{
    // The most lines that are gathered from the current row downwards; further ones stay out of
    // the window and are left alone.
    constexpr std::size_t most_lines = 12;
    const int first = rows().current().number();
    if (!holder->edit() || lock_reason)
        return;
    const auto line_at = [&](std::size_t line) -> Row& {
        return rows()[std::min(first + static_cast<int>(line), rows().count() + 1)];
    };
    // Read after `edit`, which may have brought other contents into the rows.
    const bool of_article = is_article(trade_row(line_at(0)));
    Description before;
    while (before.size() < most_lines) {
        const TradeRow row = trade_row(line_at(before.size()));
        // The lines end at a blank row or at the next article. The first row may be an article
        // itself, hence the test for `before`.
        if (is_blank(row) || (is_article(row) && !before.empty()))
            break;
        // Just the bits that say where a line is printed are taken along, so that comparing with
        // `after` isn't disturbed by others.
        before.push_back({row[&OfRow::description], row[&OfRow::printed_on] & printed_on::all});
    }
    const std::uint32_t offered = trade.fields.buys ? printed_on::of_purchases : printed_on::all;
    auto after = of_article ? ask_description_lines(before, offered) : ask_free_description(before, offered);
    // The article's row is itself the first line. With no lines at all, `DFadd_righeagg` would
    // remove that row too; one empty line keeps it. A free text, in contrast, may disappear as a
    // whole.
    if (after && of_article && after->empty())
        after->emplace_back();
    if (after && *after != before)
        DFadd_righeagg(first, before.size(), *after);
}

void TradeCard::DFadd_righeagg(int first, std::size_t old_lines, const Description& lines)
{
    // Rows below move up, so the same number is removed again and again. From row 4, 5 old lines
    // and 2 new ones: row 6 is removed three times.
    for (std::size_t i = lines.size(); i < old_lines; ++i)
        rows().remove(rows()[first + static_cast<int>(lines.size())]);
    for (std::size_t i = 0; i < lines.size(); ++i) {
        const int number = first + static_cast<int>(i);
        // Old lines are overwritten in place, so that an article in the first one keeps its
        // quantity and price; only lines beyond the old ones are inserted.
        Row& row = i < old_lines ? rows()[number] : rows().insert(number);
        const TradeRow line = trade_row(row);
        if (i >= old_lines)
            make_description(line, {});
        line.set(&OfRow::description, lines[i].text);
        // Replaces the printing bits and leaves the others of the field as they were.
        line.set(&OfRow::printed_on, (line[&OfRow::printed_on] & ~printed_on::all) | lines[i].printed);
        show_row(row);
    }
}

// ---- Articles

// A sheet that is typed says itself how many pieces a row has.
static bool counts_readings()
{
    // Where nobody is at the screen, codes aren't taken for readings, even if the firm uses
    // barcodes.
    return company_status()[SYST::uses_barcodes] && !unattended();
}

std::int32_t TradeCard::article_typed(Row& row)
{
    // The row is priced from the head, which must have what the forms hold at this moment.
    take_from_forms();
    const OfRow& field = trade.fields.row;
    const std::string code = row[field.article];
    // A code that starts with "#" makes a text row. The description is saved because `empty` wipes
    // it, and the old article's texts go first, while the row still knows what was shown last.
    // This comes before `may_take_goods`, so a card that takes no goods still takes texts.
    if (code.starts_with('#')) {
        const std::string text = row[field.description];
        take_out_texts(row);
        row.empty();
        make_description(trade_row(row), text);
        rows().go_to(row, field.description);
        return 0;
    }
    if (const std::int32_t refusal = may_take_goods())
        return refusal;
    const Article* article = nullptr;
    if (const Result found = find_article(trade, code, article); !found.ok()) {
        // Cards that keep codes accept one that isn't in the archive, with no article behind it.
        // Any other failure, such as one of reading, is refused there too.
        if (!trade.fields.keeps_codes || found != refusal::not_in_archive)
            return found;
        row.set(field.article_id, 0);
        rows().go_to(row, field.description);
        return 0;
    }
    // Its own code typed again changes nothing: quantity, price and order stay.
    if (article->id == trade_row(row)[&OfRow::article_id]) {
        // The article was matched by its id, so the field may hold another way of writing it; it
        // gets the article's own code.
        row.set(field.article, (*article)[DBMG::MGCD]);
        return 0;
    }
    // Before alternatives, kits and readings: goods of the order come back without any question
    // being asked.
    if (take_agreed_row(row, article->id))
        return 0;
    // Works on a copy and looks the chosen article up again, so that `article` points to what
    // `trade` holds after the question.
    if (Article chosen = *article; choose_alternative(chosen)) {
        if (const Result found = find_article(trade, chosen[DBMG::MGCD], article); !found.ok())
            return found;
    }
    // Cards that keep codes leave a kit on one row; elsewhere its parts take the place of the row.
    if ((*article)[DBMG::kind] == DBMG::kit && !trade.fields.keeps_codes)
        return take_kit(row, *article);
    if (counts_readings() && count_on_other_row(row, *article))
        return 0;
    return take_article(row, *article);
}

// Whoever had typed another article by a slip has the order's goods again, unless they were agreed with
// another customer or in another currency than the head has by now.
bool TradeCard::take_agreed_row(Row& row, std::int32_t article)
{
    // Copies, for two reasons: `limit_to_order` may lower the quantity in `agreed`, and
    // `put_agreed_row` empties the row that the original is kept with. The limit is asked last,
    // once all else fits.
    auto [agreed, head, had_texts] = row.extra<AgreedRow>();
    if (agreed.empty() || TradeRow(trade.fields.row, agreed)[&OfRow::article_id] != article
        || !is_agreed_for_head(head) || !limit_to_order(agreed))
        return false;
    put_agreed_row(row, agreed, had_texts ? ArticleTexts::own : ArticleTexts::none);
    return true;
}

// The parcel held another size, say, that was ordered too. Typed again, the former one comes back all the
// same.
bool TradeCard::take_ordered_instead(Row& row, const Article& article)
{
    const bool is_agreed = keeps_terms(row);
    // If the row still has its agreed terms, it is itself the former one, under the head followed
    // now. Otherwise it is the one kept when another article was typed over it.
    AgreedRow former = is_agreed ? AgreedRow {row.extra<ShownRow>().bytes, followed} : row.extra<AgreedRow>();
    if (former.bytes.empty() || !is_agreed_for_head(former.head))
        return false;
    const std::vector<std::byte> ordered = ordered_instead(former.bytes, article);
    if (ordered.empty())
        return false;
    // `put_agreed_row` stands on the left so that it runs in any case. Its answer counts only if
    // the agreed row itself was replaced; the texts of an article typed in between say nothing
    // about the order.
    former.had_texts |= put_agreed_row(row, ordered, ArticleTexts::own) && is_agreed;
    // Put back after the row was emptied, and still the first one: from size S to M to L, typing S
    // finds S again.
    row.extra<AgreedRow>() = former;
    return true;
}

bool TradeCard::is_agreed_for_head(const std::vector<std::byte>& before) const
{
    // Compared with `followed`, not with the head on the screen, because that is the head whose
    // currency and party the rows have by now.
    const OfHead& roles = trade.fields.head;
    return std::ranges::all_of(
        std::initializer_list<Field> {roles.party, roles.currency, roles.lire_rate, roles.exchange_rate},
        [&](const Field& field) { return field.is_same(before, followed); });
}

bool TradeCard::put_agreed_row(Row& row, std::span<const std::byte> agreed, ArticleTexts texts)
{
    // Needs the former state of the row, so it comes before `empty`. `agreed` must not point into
    // what is kept with this row, since it is still read after the row is emptied.
    const bool had_texts = take_out_texts(row);
    row.empty();
    row.assign(agreed);
    if (const Article* const own = texts == ArticleTexts::own ? trade.article_of(trade_row(row)) : nullptr)
        add_article_texts(trade, static_cast<std::size_t>(row.number()), *own);
    article_taken(row);
    agreed_row_is_back(row);
    show_row(row);
    return had_texts;
}

// "2,4 x 1", below what is sold by its area.
static constexpr std::string_view between_sides = " x ";

static bool is_measure(std::string_view text)
{
    const auto is_figure = [](std::string_view side) {
        return !side.empty() && side.find_first_not_of("0123456789,.") == side.npos;
    };
    // "2,4 x 1" passes. "1 x 2 x 3" doesn't: it is divided at the first sign, and "2 x 3" is no
    // figure. An empty side doesn't pass either.
    const std::size_t middle = text.find(between_sides);
    return middle != text.npos && is_figure(text.substr(0, middle))
        && is_figure(text.substr(middle + between_sides.size()));
}

bool TradeCard::take_out_texts(const Row& row)
{
    // Looks at the article shown last, not at the code just typed, since the texts below belong to
    // the former one. A new row has none to take out.
    std::vector<std::byte>& before = row.extra<ShownRow>().bytes;
    const Article* const article
        = before.empty() ? nullptr : trade.article_of(TradeRow(trade.fields.row, before));
    const int first = row.number() + 1;
    // `take_area` puts the measure directly below the article, above its texts. It has to go
    // first, or the count of texts would start at the wrong row.
    if (article && !trade.fields.buys && is_on(program_option::area_rows) && first <= rows().count()
        && !is_article(trade_row(rows()[first])) && is_measure(trade_row(rows()[first])[&OfRow::description]))
        rows().remove(rows()[first]);
    const auto count
        = article ? count_article_texts(trade, static_cast<std::size_t>(row.number()), *article) : 0;
    for (std::size_t i = 0; i < count; ++i)
        rows().remove(rows()[first]);
    // Tells about the article's texts alone; a measure that was removed doesn't count.
    return count > 0;
}

std::int32_t TradeCard::refuse_price_without_rate() const
{
    // Either the head still waits for its rate, or the head is complete and the currency without
    // one is that of the prices.
    return awaits_rate(trade.head) ? rate_missing(trade.fields) : refusal::currency_without_rate;
}

std::int32_t TradeCard::take_kit(Row& row, const Article& kit)
{
    // Without a count, a row that was shown before gets its former contents back. A new one goes
    // on below and is just emptied.
    const auto count = ask_kit_count(kit[DBMG::description]);
    if (const std::vector<std::byte> before = row.extra<ShownRow>().bytes; !count && !before.empty()) {
        row.assign(before);
        show_row(row);
        return 0;
    }
    // The parts are inserted above the typed row, which moves down with them. Typed in row 3, a
    // kit of 4 rows fills rows 3 to 6 and `row` is then number 7, so `first` up to `row.number()`
    // are the new ones.
    const int first = row.number();
    bool awaits_rate = false;
    std::int32_t unread = 0;
    if (count)
        unread = make_rows([&] {
            SLkit2dfrows(trade, static_cast<std::size_t>(first) - 1, kit, *count);
            for (int number = first; number < row.number(); ++number)
                awaits_rate |= part_awaits_rate(trade, trade_row(rows()[number]), kit);
        });
    if (unread || awaits_rate) {
        // Takes the inserted rows out until the typed one is back at its place. Its own texts
        // haven't been touched yet, so a refusal leaves the card as it was.
        while (row.number() > first)
            rows().remove(rows()[first]);
        return unread ? unread : refuse_price_without_rate();
    }
    take_out_texts(row);
    row.empty();
    std::size_t place = 0;
    rules::LireEuro amount;
    for (int number = first; number < row.number(); ++number) {
        if (const TradeRow part = trade_row(rows()[number]); is_article(part)) {
            // `place` counts just the articles, from 0; texts between the parts don't raise it.
            rows()[number].extra<KitPart>() = {kit[DBMG::MGCD], *count, place++};
            // The mark of the kit keeps later readings from being counted on this row and the
            // price from being proposed anew with another unit.
            note_typed(part, typed_terms_are_known | row_term::of_kit);
            amount = sum(amount, row_amounts(price_of(part)).net);
        }
        article_taken(rows()[number]);
    }
    show_rows();
    rows().go_to(row, trade.fields.row.article);
    if (count)
        tell_offer_of(kit, *count, amount);
    return 0;
}

// A quote has it on one row, with a price that none of its parts would tell.
void TradeCard::tell_offer_of(const Article& kit, const Dec& count, const rules::LireEuro& amount)
{
    if (trade.fields.buys || takes_goods_back(trade.head))
        return;
    // A row beside the card's, made to ask for the offer of the whole kit; it is not inserted.
    Row made(rows());
    const TradeRow whole = trade_row(made);
    whole.set(&OfRow::article, kit[DBMG::MGCD]);
    whole.set(&OfRow::unit, kit[DBMG::unit]);
    whole.set(&OfRow::quantity, rules::RowQuantity(count));
    whole.set(&OfRow::fiscal_quantity, count);
    // The net of all parts per kit: two kits whose parts come to 60 and 40 cost 50 each.
    whole.set(&OfRow::price, rules::unit_price_of(amount, count));
    if (const std::string offer = offered_prices.in_words(trade.head, whole); !offer.empty())
        tell(kit[DBMG::description] + " " + offer);
}

// Where articles are scanned, each reading is one more piece, on a row of pieces; of a purchase, the least
// that can be bought.
static Dec one_reading(const Trade& trade, const Article& article)
{
    return trade.fields.buys && !article.blank(DBMG::minimum_purchase) ? article[DBMG::minimum_purchase]
                                                                       : Dec(1);
}

bool TradeCard::count_on_other_row(Row& row, const Article& article)
{
    const OfRow& field = trade.fields.row;
    // Some cards look through all rows, others only through those up to the typed one.
    const int last = trade.fields.counts_on_later_rows ? rows().count() : row.number();
    for (int number = 1; number <= last; ++number) {
        Row& other = rows()[number];
        // The unit must be the article's own, or one reading would add a whole box. Rows of goods
        // coming back, parts of kits and rows that may not grow are passed over, and the search
        // goes on.
        if (&other == &row || other[field.article] != article[DBMG::MGCD]
            || other[field.unit] != article[DBMG::unit] || other[field.quantity].sign() < 0
            || was_typed(trade_row(other), row_term::of_kit) || !may_grow(other))
            continue;
        if (window)
            platform::beep();
        other.set(
            field.quantity, rules::RowQuantity(other[field.quantity].typed() + one_reading(trade, article)));
        rework(other);
        piece_counted(other);
        show_row(other);
        // The typed row is emptied and keeps the caret, ready for the next reading.
        take_out_texts(row);
        row.empty();
        rows().go_to(row, field.article);
        return true;
    }
    return false;
}

// A firm that sells by the area sells one piece of another article for what is no larger than the least.
static std::optional<Surface> sell_by_area(Trade& trade, Article& article)
{
    // Only sales of an article that comes in packages, by a firm with that option, ask for the
    // sides. Otherwise there is no surface and the article stays.
    const bool has_area
        = !trade.fields.buys && is_on(program_option::area_rows) && article[DBMG::in_packages];
    auto surface = has_area ? ask_surface() : std::nullopt;
    // With a package quantity of 1, an area of 2,4 stays with this article. An area of 0,8, or
    // exactly 1, goes on to the other article as one piece. If that one isn't found, article and
    // area stay as they are.
    if (!surface || surface->area.compare(article[DBMG::package_quantity]) > 0)
        return surface;
    if (const Article* const piece = trade.article(article[DBMG::leader])) {
        article = *piece;
        surface->area = 1;
    }
    return surface;
}

// The article is a copy: while a question stands, the trade may read its own again.
std::int32_t TradeCard::take_article(Row& row, Article article)
{
    // Before any question: what was ordered has its quantity and terms already.
    if (take_ordered_instead(row, article))
        return 0;
    const auto surface = sell_by_area(trade, article);
    // Made beside the rows: a refusal leaves the typed one its lots and its place in the stored card.
    Row made(rows());
    bool is_agreed = true;
    bool lacks_price = false;
    const std::int32_t unread = make_rows([&] {
        is_agreed = scrivo_riga(trade, trade_row(made), article);
        lacks_price = awaits_rate_of_list(trade, trade_row(made));
    });
    // Both refusals come before the row is touched, as do the questions.
    if (unread)
        return unread;
    if (lacks_price)
        return refuse_price_without_rate();
    // Saved before `empty`, as are the texts and the question of whether the terms were agreed. A
    // row that has agreed terms becomes the one to return to; otherwise the earlier one stays, so
    // a second wrong article doesn't lose it.
    AgreedRow agreed = row.extra<AgreedRow>();
    const bool had_texts = take_out_texts(row);
    if (keeps_terms(row))
        agreed = {row.extra<ShownRow>().bytes, followed, had_texts};
    row.empty();
    row.assign(rows().stored(made));
    row.extra<AgreedRow>() = agreed;
    note_typed(trade_row(row), typed_terms_are_known);
    if (!is_agreed) {
        const std::string words = MGetString(text_id::NOAC, {article[DBMG::MGCD]});
        unattended() ? static_cast<void>(GenericAlert(words, 1, id("cont"))) : tell(words);
    }
    const auto texts = add_article_texts(trade, static_cast<std::size_t>(row.number()), article);
    if (counts_readings()) {
        // A reading stands for one piece, or the least purchase, whatever quantity was proposed.
        // The row is then worked out again.
        row.set(trade.fields.row.quantity, rules::RowQuantity(one_reading(trade, article)));
        scrivo_rigastato(trade, trade_row(row));
        // Past the article's own texts, to the next free code: from row 4 with 2 texts to row 7.
        rows().go_to(rows()[row.number() + static_cast<int>(texts) + 1], trade.fields.row.article);
    }
    // After the texts are in, so that the measure comes between them and the article, where
    // `take_out_texts` looks for it.
    if (surface)
        take_area(row, *surface);
    article_taken(row);
    show_row(row);
    return 0;
}

void TradeCard::take_area(Row& row, const Surface& surface)
{
    row.set(trade.fields.row.quantity, rules::RowQuantity(surface.area));
    // May raise the quantity, so the row is worked out after it.
    controlla_lotto_minimo(row);
    scrivo_rigastato(trade, trade_row(row));
    // `insert_row` counts from 0, so the number of this row is the place just below it. The words
    // must keep the form that `is_measure` recognises.
    make_description(trade.insert_row(static_cast<std::size_t>(row.number())),
        joined_words({figure_in_words(surface.base), figure_in_words(surface.height)}, between_sides));
}

// ---- Figures

// Only the person knows whether the price was for what is now called as typed, or for the other unit.
static void find_lost_unit(GivenTerms& given, const std::string& typed, const rules::Units& units)
{
    // Concerns a row whose price was noted for a unit that the article has no longer. Must run
    // before `follow`, which needs a known unit to start from.
    if (!given.has_lost_unit(units))
        return;
    const std::string& other = typed == units.first ? units.second : units.first;
    const bool is_for_other = given.has_price()
        && agreed("Il prezzo della riga era per «" + given.unit()
                + "», che l'articolo non ha più. Va ricalcolato da " + other + " a " + typed + "?",
            "&Ricalcola", "&Lascia così");
    // Named as the other unit, the price is converted by the `follow` that comes next; named as
    // the typed one, it stays as it is.
    given.rename_unit(is_for_other ? other : typed);
}

// From or into another currency a box costs more or less than its pieces, whose price was rounded.
void TradeCard::propose_in_unit(TradeRow row, TradeRow before) const
{
    // A price that somebody typed, or that comes from a kit, isn't replaced. Without a conversion
    // there is no rounding to make good.
    if (was_typed(row, row_term::price) || was_typed(row, row_term::of_kit)
        || !has_converted_price(trade, find_record(DBMG::by_code(row[&OfRow::article]))))
        return;
    const auto former = proposal_of(trade, before), now = proposal_of(trade, row);
    // The new proposal is taken only if the former price was the proposal itself; one from
    // elsewhere keeps what the conversion gave.
    if (former && now && in_account_currency(former->price) == in_account_currency(before[&OfRow::price]))
        row.set(&OfRow::price, now->price);
}

void TradeCard::unit_typed(Row& row)
{
    const TradeRow typed = trade_row(row);
    const Article* const article = trade.article_of(typed);
    if (!article)
        return;
    const rules::Units units = units_of(*article);
    find_lost_unit(row.extra<GivenTerms>(), typed[&OfRow::unit], units);
    // Price and discount come from the terms noted when the row was last shown, not from the
    // figures in the row.
    const rules::UnitTerms& terms = row.extra<GivenTerms>().follow(typed[&OfRow::unit], units);
    typed.set(&OfRow::price, terms.price);
    typed.set(&OfRow::discount, terms.discount);
    if (keeps_terms(row) && !row.was_typed(trade.fields.row.quantity.id)) {  // the order has said how many
        const rules::RowUnit held {typed[&OfRow::quantity], typed[&OfRow::fiscal_quantity]};
        // Agreed goods stay the same in number: 5 boxes of 12 become 60 pieces. Elsewhere the
        // figure stays and means the new unit.
        typed.set(&OfRow::quantity, row.extra<GivenTerms>().holding(held.all_pieces(), units));
    }
    // After the quantity is settled, since it is worked out from it.
    typed.set(&OfRow::fiscal_quantity, row.extra<GivenTerms>().pieces_of(typed[&OfRow::quantity]));
    if (std::vector<std::byte> before = row.extra<ShownRow>().bytes; !before.empty())
        propose_in_unit(typed, {trade.fields.row, before});
    follow_side(row);
    controlla_lotto_minimo(row);  // five boxes may have become five pieces
}

// Below zero goods come back, at another price and perhaps another VAT than they are sold for now. It depends
// on how many they are of which sale they were.
void TradeCard::follow_side(Row& row)
{
    std::vector<std::byte> shown = row.extra<ShownRow>().bytes;
    const TradeRow typed = trade_row(row), before(trade.fields.row, shown);
    const bool is_below_zero = typed[&OfRow::quantity].sign() < 0;
    const bool comes_back = trade.fields.price_paid && (is_below_zero || takes_goods_back(trade.head));
    // From 5 to -2 the row changes sides and takes other terms; from 5 to 7 in a sale it doesn't.
    // From -2 to -3 matters only where the price paid is looked up. The test for `shown` comes
    // first, as `before` has nothing to read in a new row.
    if (!shown.empty() && (comes_back || is_below_zero != (before[&OfRow::quantity].sign() < 0)))
        follow_quantity(row, before);
}

void TradeCard::follow_quantity(Row& row, TradeRow before)
{
    const TradeRow typed = trade_row(row);
    const KitPart part = kit_part(row);
    const auto former = proposal_of(trade, before, part), now = proposal_of(trade, typed, part);
    // Both proposals are needed: the former one shows what was merely proposed. Only the terms
    // named by `renewed_terms` may change.
    if (former && now)
        follow_proposal(typed, {*former, *now}, renewed_terms(row, *now, Renewal::other_quantity));
}

void TradeCard::take_terms_of_other_sale(Row& row, TradeRow before)
{
    // Called from outside the rules of a typed field, so it does by itself what they do there:
    // adapt, rework, show, then follow in the head.
    follow_quantity(row, before);
    rework(row);
    show_row(row);
    rows_changed();
}

void TradeCard::quantity_typed(Row& row)
{
    // First, as it may raise the quantity from which the pieces below are worked out.
    controlla_lotto_minimo(row);
    const TradeRow typed = trade_row(row);
    const Article* const article = trade.article_of(typed);
    if (!article)
        return;
    // Uses the content of the box that the row had when last shown, kept in `RowUnit`.
    const rules::Units units = units_of(*article, typed[&OfRow::unit], row.extra<rules::RowUnit>());
    typed.set(&OfRow::fiscal_quantity,
        fiscal_values(typed[&OfRow::unit], typed[&OfRow::quantity], {}, units).quantity);
    if (!trade.fields.buys)
        follow_side(row);
}

void TradeCard::note_given_terms(Row& row)
{
    const TradeRow shown = trade_row(row);
    const rules::RowUnit held {shown[&OfRow::quantity], shown[&OfRow::fiscal_quantity]};
    // Quantity and pieces together tell how many pieces a unit of this row held; `quantity_typed`
    // starts from them next time.
    row.extra<rules::RowUnit>() = held;
    row.extra<GivenTerms>().note(shown[&OfRow::unit], {shown[&OfRow::price], shown[&OfRow::discount]}, held);
}

void TradeCard::note_shown(Row& row)
{
    // The amount is set before the bytes are copied, so that `ShownRow` matches what is on the
    // screen.
    if (own.row_amount.length > 0)
        row.set(own.row_amount, rules::row_amounts(price_of(trade_row(row))).net);
    note_given_terms(row);
    const TradeRow shown = trade_row(row);
    row.extra<ShownRow>().bytes.assign(shown.bytes.begin(), shown.bytes.end());
}

rules::LireEuro TradeCard::price_of_piece(TradeRow row)
{
    const Article* const article = trade.article_of(row);
    const rules::LireEuro price = row[&OfRow::price];
    // Brings a price per box down to one of the article's own unit, with the box size of this row.
    // A text keeps its price.
    return article
        ? terms_in_unit({price}, row[&OfRow::unit], (*article)[DBMG::unit], units_of_row(row, *article)).price
        : price;
}

// Again, by the same customer: it is neither offered in a quote, given away nor credited.
bool TradeCard::will_be_paid(TradeRow typed) const
{
    // A quantity of zero passes, since a price may be typed before it; a negative one or an empty
    // price doesn't.
    return archive->code != DBOF::code && !awaits_rate(trade.head) && !takes_goods_back(trade.head)
        && !is_gift(trade.head[&OfHead::causal]) && typed[&OfRow::quantity].sign() >= 0
        && typed[&OfRow::price] != rules::LireEuro();
}

void TradeCard::price_typed(Row& row)
{
    const TradeRow typed = trade_row(row);
    note_typed_terms(typed, row_term::price);
    const bool has_price = typed[&OfRow::price] != rules::LireEuro();
    if (has_price && !is_article(typed) && typed[&OfRow::quantity].sign() == 0 && !unattended())
        typed.set(&OfRow::quantity, rules::RowQuantity(1));  // of a text nobody is asked for it
    // Must precede the VAT being taken off below, which needs the rate in the row.
    if (has_price && typed[&OfRow::vat_code].empty())
        complete_priced_text(trade, typed);
    if (trade.fields.buys)
        return;
    // Forgotten with each typed price, or a later change of VAT code might start from an old
    // figure.
    row.extra<PriceWithVat>() = {};
    if (is_on(program_option::row_prices_with_vat) && !unattended()) {
        // At 22%, 122 typed becomes 100. Both are kept, so that `take_price_at_other_rate` can
        // start from 122 again. Files that are read in give prices without VAT.
        const rules::LireEuro with_vat = typed[&OfRow::price];
        typed.set(&OfRow::price, rules::price_without_vat(with_vat, typed[&OfRow::vat_rate]));
        row.extra<PriceWithVat>() = {with_vat, typed[&OfRow::price]};
    }
    // Comes last, so that the class gets the price without VAT, for one piece and converted by the
    // head's rates.
    if (is_on(program_option::price_updates_class) && will_be_paid(typed) && lookforclasco(trade) != 0)
        ignore(update_clasco(typed[&OfRow::article],
                   exchanged(
                       price_of_piece(typed), exchange_of(trade.head).rates, {}, rules::Figure::unit_price),
                   trade.head[&OfHead::party]),
            "a class without a price for the article stays as it is");
}

}

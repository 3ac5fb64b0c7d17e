/*
 * Brings a list of opening stock into load movements, and finds or takes back stock that was
 * opened before. A line is read as a stock row with some more fields behind it.
 * OpeningStock::add() looks up article, deposit and holder, and types the line into the movement
 * that is open for that deposit and holder; store() later checks or saves the gathered movements.
 * Between the two, `open` knows where the next row goes and `taken` which stock has been listed.
 * For stock that is here already, replaced_stock() offers a removal that looks at everything again
 * when it runs.
 */
#include "norvo/upkeep/opening_stock_text.h"
#include "norvo/exchange/plain_text.h"

#include "common/spreadsheets.h"
#include "database/transaction.h"
#include "kt4/base/text.h"
#include "norvo/cards/deletion.h"
#include "norvo/cards/held_card.h"
#include "norvo/prints/selection.h"
#include "norvo/session/company_records.h"
#include "norvo/session/registry.h"
#include "norvo/session/unattended.h"
#include "norvo/trade/article_lookup.h"
#include "norvo/trade/stock_tables.h"
#include "norvo/upkeep/amounts.h"
#include "norvo/upkeep/given_fields.h"
#include "norvo/upkeep/text_fields.h"
#include "records/DBLO.h"
#include "records/DBRP.h"
#include "rules/deposits.h"
#include "rules/opening_stock.h"
#include "rules/stock.h"

#include <algorithm>

namespace norvo {

// These fields lie behind the stored row, each starting where the one before ends, so a line can
// be read with the row's own fields and with these. Their ids and lengths come from the archives
// that they are meant for.
static constexpr TypedField<DBRM::Stored, std::string> deposit {
    {DBMV::to_deposit.id, DBRM::Stored::length, DBMV::to_deposit.length, item_type::text}};
static constexpr TypedField<DBRM::Stored, std::string> lot {
    {DBLO::lot.id, deposit.offset + deposit.length, DBLO::lot.length, item_type::text}};
static constexpr TypedField<DBRM::Stored, holds::Date> expires {
    {DBLO::expires.id, lot.offset + lot.length, DBLO::expires.length, item_type::date}};
static constexpr TypedField<DBRM::Stored, rules::LireEuro> value {
    {DBRP::amount.id, expires.offset + expires.length, DBRP::amount.length, DBRP::amount.type}};
static constexpr TypedField<DBRM::Stored, std::string> holder {// who has the goods
    {DBMV::party.id, value.offset + value.length, DBMV::party.length, item_type::text}};
static constexpr Field shown[]
    = {DBRM::article, DBRM::quantity, DBRM::unit_value, DBRM::unit, deposit, lot, expires, value, holder};

const archinfo& opening_stock()
{
    static const ArchiveDef definition {.code = DBRM::code, .name = "Giacenze iniziali", .fields = shown};
    // Goes by the code of the stored rows but has a longer record, which ends with `holder`. A
    // field put behind that one has to move this end.
    static const archinfo archive {.definition = &definition,
        .code = DBRM::code,
        .record_length = holder.offset + holder.length,
        .layout = layout_of(shown)};
    return archive;
}

static bool names_both(std::string_view names, const Field& one, const Field& other)
{
    // Both names must be found with the same separator; a heading that is split wrongly doesn't
    // count.
    for (const char separator : {'\t', ';', ','})
        if (const auto fields = named_fields(opening_stock(), names, separator))
            if (has_column(*fields, one.id) && has_column(*fields, other.id))
                return true;
    return false;
}

bool is_opening_stock(std::string_view names)
{
    return names_both(names, DBRM::article, DBRM::quantity);
}

// The value may be that of a piece or that of the whole line.
bool has_values_of_stock(std::string_view names)
{
    return names_both(names, DBRM::article, DBRM::unit_value) || names_both(names, DBRM::article, value);
}

std::int32_t find_listed_deposit(RecordView<DBRM::Stored> typed, std::string& found)
{
    found = utf8_to_capitals(typed[deposit]);
    // Without a holder the deposit isn't looked at here, even if it is empty or unknown.
    if (typed.blank(holder))
        return 0;
    const rules::DepositKinds kinds = update_tbde_stuff().kinds;
    // Goods that somebody else has, with no deposit named, go to the first deposit of that kind.
    const auto with_others = std::ranges::find(kinds, rules::DepositKind::with_others);
    if (found.empty() && with_others != kinds.end())
        found = depocode_from_index(static_cast<int>(with_others - kinds.begin()));
    const int place = get_offset_from_code_deposito(found);
    // A holder contradicts a deposit whose goods are available, and an unknown deposit can't be
    // judged; both are refused.
    const bool is_on_shelf = place == rules::no_deposit || kinds[place] == rules::DepositKind::available;
    return is_on_shelf ? refusal::goods_on_shelf_with_holder : 0;
}

bool names_deposit(RecordView<DBRM::Stored> typed)
{
    return !typed.blank(deposit);
}

std::string find_listed_holder(RecordView<DBRM::Stored> typed)
{
    return utf8_to_capitals(typed[holder]);
}

std::int32_t OpeningStock::begin(const Place& place, Movement*& movement)
{
    constexpr int most_articles = 500;  // more are hard to look through
    // A full movement stays in `movements` to be stored, while `open` goes on to a new one for the
    // same place.
    if (const auto begun = open.find(place); begun != open.end() && begun->second->articles < most_articles) {
        movement = begun->second;
        return 0;
    }
    // `open` keeps the addresses of these elements, so the container mustn't move them when it
    // grows.
    Movement& fresh = movements.emplace_back(*getnamedarchinfo(DBMV::code));
    CardLogic& card = *fresh.card.logic;
    fresh.card.start_new(DBMV::load);
    // Sets the value and then lets the card react as if it had been typed. The deposit comes after
    // the causal, so the list's own replaces one that the causal proposes.
    const auto type = [&](const auto& field, const auto& value) {
        card.set(field, value);
        return fresh.card.field_changed(field.id);
    };
    std::int32_t answer = type(DBMV::date, fiscal_year().from);
    if (answer == 0)
        answer = type(DBMV::causal, fixed_codes()[TBXF::FXZP]);
    if (answer == 0 && !place.deposit.empty())
        answer = type(DBMV::to_deposit, place.deposit);
    if (answer == 0 && !place.holder.empty())
        answer = type(DBMV::party, place.holder);
    // Any answer but 0 drops the new movement, before `open` could point to it.
    if (answer != 0) {
        movements.pop_back();
        return answer;
    }
    movement = open[place] = &fresh;
    return 0;
}

namespace {

struct StockHere {
    bool is_opened = false;  // twice the same list would be twice the goods
    rules::Dec moved;        // in that deposit, which has nothing else before it is opened
};

}

static StockHere stock_here(CardLogic& card, std::string_view article)
{
    Record<DBMV::Stored> head;
    // The movement isn't stored yet, so its head is made from what the card holds, and its kind is
    // set here.
    CopyKt2Image(card.values, LockCard(*card.archive, head));
    head.set(DBMV::kind, DBMV::load);
    const rules::Movement movement(head, MVReadCau(head[DBMV::causal]));
    const auto stored = find_record(DBMG::by_code(article), movement.to);
    StockHere here;
    // A bit for each deposit: the article is opened if the deposit that this movement would open
    // is among those it has already.
    here.is_opened
        = (rules::opened_deposits(stored, rules::Part::live) & rules::deposit_opened_by(movement)) != 0;
    if (movement.to_deposit != rules::no_deposit)
        here.moved = stored[rules::live_stock(rules::StockYear::current)]
                           [DBMG::Stock::in_deposit[movement.to_deposit]];
    return here;
}

LotEntry find_listed_lot(RecordView<DBMG::Stored> article, RecordView<DBRM::Stored> typed)
{
    // An empty entry also comes back if the line names a lot that isn't kept; add() then warns
    // that it was left out.
    if (!article[DBMG::has_lots] || !keeps_lots(LotUse::load))
        return {};
    return {.code = utf8_to_capitals(typed[lot]), .expires = typed[expires]};
}

bool names_lot(RecordView<DBRM::Stored> typed)
{
    return !typed.blank(lot);
}

Result find_stocked_article(std::string_view typed, Filed<DBMG::Stored>& article)
{
    if (const Result found = find_sold_article(utf8_to_capitals(typed), article); !found.ok())
        return found;
    // Asked before the general question, so that a kit is refused with its own reason.
    if (article[DBMG::kind] == DBMG::kit)
        return refusal::kit_without_stock;
    return article[DBMG::kept_in_stock] ? Result {0} : Result {refusal::article_without_stock};
}

std::int32_t OpeningStock::add(
    CardImport& cards, ConstBytes line, std::span<const Field> given, std::string_view text)
{
    // Lives until the method ends, so it also covers what begin() and the row's fields set off.
    const Unattended nobody;
    const RecordView<DBRM::Stored> typed(line);
    Filed<DBMG::Stored> article;
    // Article and deposit are looked up before begin(), so a line refused for these starts no
    // movement.
    if (const Result found = find_stocked_article(typed[DBRM::article], article); !found.ok())
        return found;
    Place there {.holder = find_listed_holder(typed)};
    if (const std::int32_t refused = find_listed_deposit(typed, there.deposit))
        return refused;
    Movement* movement = nullptr;
    if (const std::int32_t refused = begin(there, movement))
        return refused;
    const std::string code = article[DBMG::MGCD];
    const LotEntry its_lot = find_listed_lot(article, typed);
    // The causal may propose the deposit. Full boxes may have a line beside the loose pieces.
    const std::array place {movement->card.logic->text(DBMV::to_deposit), code,
        utf8_to_capitals(trim(typed[lot])),
        typed.blank(DBRM::unit) ? article[DBMG::unit] : utf8_to_capitals(typed[DBRM::unit]), there.holder};
    const StockHere here = stock_here(*movement->card.logic, code);
    const bool has_serial_number = company_status()[SYST::lots_in_documents] == SYST::serial_numbers;
    // The same lot may come twice, say with 40 pieces on one pallet and 20 on another. A serial
    // number names a single piece, so there a second line is refused like any other repetition.
    const bool may_be_parted
        = !its_lot.code.empty() && !has_serial_number;  // onto two pallets, with a line each
    if (here.is_opened || (taken.contains(place) && !may_be_parted))
        return refusal::stock_is_opened;
    if (its_lot.code.empty() && names_lot(typed))
        cards.warn(warning::lot_left_out);

    Rows& rows = movement->card.logic->rows();
    Row& row = rows.add();
    row.set(DBRM::article, code);
    std::int32_t answer = row.typed(DBRM::article);
    // Leaves out columns that the list lacks or has empty, and stops after a refusal. A warning
    // lets the next column go on, and a later answer takes its place. The cell may differ from the
    // column: the line's value goes to a field of the movement's rows.
    const auto type = [&](const auto& column, const auto& cell) {
        const bool is_given = is_among(given, column);
        if (!is_given || typed.blank(column) || (answer != 0 && !warns(answer)))
            return;
        row.set(cell, typed[column]);
        if (const std::int32_t said = row.typed(cell))
            answer = said;
    };
    type(DBRM::unit, DBRM::unit);
    type(DBRM::quantity, DBRM::quantity);
    // The value of a piece wins where the line has both.
    if (typed.blank(DBRM::unit_value))
        type(value, DBMV::ROWS::RMVT);
    else
        type(DBRM::unit_value, DBRM::unit_value);
    // The row goes, but the movement stays even if this was its first; store() passes over
    // movements without articles.
    if (answer != 0 && !warns(answer)) {
        rows.remove(row);
        return answer;
    }
    if (answer != 0)
        cards.warn(answer);
    if (row[DBRM::unit_value].euro.sign() == 0) {
        cards.warn(warning::stock_without_value);
        ++without_value;
    }
    if (here.moved.sign() != 0)
        cards.warn(warning::stock_has_moved, "Movimenti da allora: " + here.moved.text());
    // Noted only once the row has been accepted, so a refused line doesn't block a later one for
    // the same stock.
    taken.insert(place);
    ++movement->articles;
    // The quantity of the lot is still missing; save() adds it from the stored row.
    if (!its_lot.code.empty())
        movement->lots.push_back({row.number(), code, {its_lot}});
    add_to_list(movement->text, text, "\r");
    return 0;
}

StockWorth OpeningStock::worth() const
{
    StockWorth worth;
    for (const Movement& movement : movements)
        for (const Row& row : movement.card.logic->rows()) {
            const rules::LireEuro value = row[DBMV::ROWS::RMVT];
            const rules::Dec pieces = row[DBRM::fiscal_quantity];
            // What the list says is set beside pieces times their average value. The two can
            // differ by rounding: if the average has two decimals, 3 pieces worth 10.00 are kept
            // as 9.99.
            worth.listed = sum(worth.listed, value);
            worth.kept = sum(worth.kept, amount_of(pieces, val_medio(pieces, value)));
        }
    return worth;
}

static bool opens_stock(RecordView<DBMV::Stored> movement)
{
    // The same fixed causal that begin() gives to new movements.
    return movement[DBMV::causal] == fixed_codes()[TBXF::FXZP];
}

static bool has_moved(std::string_view article)
{
    // One row in a movement of another kind is enough, in whatever deposit it is.
    for (const auto& row : scan(DBRM::by_article(article)))
        if (!opens_stock(find_record(DBMV::by_number(row[DBRM::head]))))
            return true;
    return false;
}

static bool says_the_same(RecordView<DBRM::Stored> row, RecordView<DBRM::Stored> typed)
{
    // Quantities are compared as typed. A line without a value of a piece agrees by its quantity
    // alone.
    return row[DBRM::quantity].typed() == typed[DBRM::quantity].typed()
        && (typed.blank(DBRM::unit_value) || is_same(row[DBRM::unit_value], typed[DBRM::unit_value]));
}

// Of the article, in the movements that have opened its stock in the line's deposit: one for each lot.
static std::vector<Record<DBRM::Stored>> opening_rows(
    std::string_view article, RecordView<DBRM::Stored> typed)
{
    std::vector<Record<DBRM::Stored>> rows;
    for (const auto& row : scan(DBRM::by_article(article))) {
        const auto movement = find_record(DBMV::by_number(row[DBRM::head]));
        // An empty deposit in the line matches any, but an empty holder matches only movements
        // that have none.
        if (opens_stock(movement) && movement[DBMV::date] == fiscal_year().from
            && movement[DBMV::party] == utf8_to_capitals(typed[holder])
            && (typed.blank(deposit) || movement[DBMV::to_deposit] == utf8_to_capitals(typed[deposit])))
            rows.push_back(row);
    }
    return rows;
}

bool is_opened_so(ConstBytes line)
{
    const RecordView<DBRM::Stored> typed(line);
    Filed<DBMG::Stored> article;
    return find_sold_article(utf8_to_capitals(typed[DBRM::article]), article).ok()
        && std::ranges::any_of(opening_rows(article[DBMG::MGCD], typed),
            [&](const auto& row) { return says_the_same(row, typed); });
}

// That of the line; row 0: it is there no more.
static Record<DBRM::Stored> opening_row(std::string_view article, RecordView<DBRM::Stored> typed)
{
    Record<DBRM::Stored> changed;
    for (const auto& row : opening_rows(article, typed)) {
        std::map<int, Lots> lots;
        // Rows of another lot are passed over. A row for which no lots are found stays in the
        // choice.
        if (lotti2dds(row[DBRM::head], lots).ok() && lots.contains(row[DBRM::row])
            && lots[row[DBRM::row]].front().code != utf8_to_capitals(trim(typed[lot])))
            continue;
        // An exact match ends the search. Otherwise the last row that was not passed over is
        // answered, so that the caller learns of stock opened with other figures.
        if (says_the_same(row, typed))
            return row;
        changed = row;
    }
    return changed;
}

static bool is_unused(RecordView<DBRM::Stored> row, RecordView<DBRM::Stored> typed)
{
    // Besides agreeing with the line, the article must have no other movements, and nobody here
    // may be editing the one that opened it.
    return says_the_same(row, typed) && !has_moved(row[DBRM::article])
        && !is_edited_here(DBMV::code, row[DBRM::head]);
}

static Result take_back(RecordView<DBRM::Stored> opened)
{
    const Unattended nobody;
    OpenCard movement(*getnamedarchinfo(DBMV::code));
    Result done = movement.show(opened[DBRM::head]);
    if (done.ok())
        done = movement.edit();
    if (!done.ok())
        return done;
    Rows& rows = movement.logic->rows();
    // Looks for the number under which the row was stored, which needn't be its place now. The
    // loop ends with the removal, as the places shift after it.
    for (int number = 1; number <= rows.count(); ++number)
        if (rows[number].stored_number() == opened[DBRM::row]) {
            rows.remove(rows[number]);
            break;
        }
    // Other articles may share the movement, so it is saved without this row, with its warnings
    // accepted. If none is left, the card is closed first and the whole movement deleted.
    if (!rows.empty())
        return movement.check_and_save([](std::int32_t) { return true; });
    movement.leave();
    return dbx_do_deletefiles(movement.archive, opened[DBRM::head]);
}

std::optional<ReplacedCard> replaced_stock(ConstBytes line, const std::string& name)
{
    const RecordView<DBRM::Stored> typed(line);
    Filed<DBMG::Stored> article;
    if (!find_sold_article(utf8_to_capitals(typed[DBRM::article]), article).ok())
        return {};
    const std::string code = article[DBMG::MGCD];
    const Record<DBRM::Stored> row = opening_row(code, typed);
    if (row.blank(DBRM::row))
        return {};
    ReplacedCard stock {name};
    // `remove` stays unset if the user may not change movements or the stock is in use; the caller
    // still learns that there is some. The function may run after `line` is gone, so it has its
    // own copy.
    if (get_permission(DBMV::code, right::modify) != 0 && is_unused(row, typed))
        stock.remove = [code, line = std::vector(line.begin(), line.end())]() -> Result {
            const RecordView<DBRM::Stored> said {ConstBytes(line)};
            const Record<DBRM::Stored> now = opening_row(code, said);  // others have worked meanwhile
            return is_unused(now, said) ? take_back(now) : Result(database::code::write_refused);
        };
    return stock;
}

// Its rows have their pieces now.
Result OpeningStock::save(Movement& movement, const OpenCard::Passes& passes)
{
    // Movement and lots belong together: commit() is reached only when both have succeeded.
    Transaction transaction;
    const Result saved = movement.card.check_and_save(passes);
    if (!saved.ok() || movement.lots.empty())
        return saved.ok() ? transaction.commit() : saved;
    // The pieces are known once the row is stored, since the list may count in another unit, such
    // as boxes.
    for (RowWithLots& row : movement.lots)
        row.lots[0].quantity = find_record(DBRM::by_head(saved.code, row.number))[DBRM::fiscal_quantity];
    const Result given = manage_mv2lotti(record_by_id<DBMV::Stored>(saved.code), movement.lots);
    return given.ok() ? transaction.commit() : given;
}

void OpeningStock::store(CardImport& cards, Writing pass, const GoesOn& goes_on)
{
    for (std::size_t done = 0; Movement & movement : movements) {
        // Asked before each movement with the number of those already dealt with. A no leaves this
        // one and the rest as they are.
        if (!cards.go_on([&] { return goes_on(done, movements.size()); }))
            return;
        ++done;
        if (movement.articles == 0)
            continue;
        std::set<std::string> articles;
        for (const Row& row : movement.card.logic->rows())
            articles.insert(row[DBRM::article]);
        // A movement succeeds or fails as one, so the joined text of its lines goes with it.
        cards.take(movement.text, [&](ImportOutcome&) {
            const Unattended nobody;
            // Warnings are noted and accepted, so they don't hold up the movement.
            const auto passes = [&](std::int32_t warning) {
                cards.warn(warning);
                return true;
            };
            return pass == Writing::check ? Result(movement.card.check(passes)) : save(movement, passes);
        });
        // Done in the checking pass too: there `stored` gets the articles of the movements that
        // passed.
        if (cards.reason == 0)
            stored.merge(articles);
    }
}

}

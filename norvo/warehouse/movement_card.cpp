/*
 * Runs the card for goods movements: loads, unloads and transfers, from the first typed field to
 * saving, printing and deleting. rules() and row_rules() tie the fields to the take_ methods,
 * which alter the fields that depend on them and pass on to follow_proposal(). There terms_before,
 * the terms as they stood before the change, decides whether the rows must follow. A save is
 * guarded by ask_about_goods(), check() and checked(), in which 0 means go on and another number
 * stops it. idle() keeps the tool buttons in step with the card and turns it into a transfer once
 * coming_back is filled; buttons and keys for the rows meet in command().
 */
#include "norvo/warehouse/movement_card.h"

#include "common/errors-accounting.h"
#include "common/errors-warehouse.h"
#include "common/errors.h"
#include "common/lists.h"
#include "common/movements.h"
#include "database/network/servers.h"
#include "database/records.h"
#include "kt4/base/text.h"
#include "norvo/accounting/customers.h"
#include "norvo/cards/card_numbers.h"
#include "norvo/cards/card_window.h"
#include "norvo/cards/first_question.h"
#include "norvo/cards/known_here.h"
#include "norvo/cards/list_logic.h"
#include "norvo/cards/lookup.h"
#include "norvo/prints/selection.h"
#include "norvo/session/alerts.h"
#include "norvo/session/company_records.h"
#include "norvo/session/key_strokes.h"
#include "norvo/session/unattended.h"
#include "norvo/trade/party_of_causal.h"
#include "norvo/trade/returned_again.h"
#include "norvo/trade/returned_goods.h"
#include "norvo/trade/same_delivery.h"
#include "norvo/trade/stock_tables.h"
#include "norvo/trade/trade_head.h"
#include "norvo/trade/year_question.h"
#include "norvo/warehouse/labels/article_labels.h"
#include "norvo/warehouse/labels/shop_window_labels.h"
#include "norvo/warehouse/movement_from_orders.h"
#include "norvo/warehouse/movement_links.h"
#include "norvo/warehouse/movement_prints.h"
#include "norvo/warehouse/movement_row_details.h"
#include "records/DBCF.h"
#include "rules/account_code.h"
#include "rules/due_dates.h"

namespace norvo {

using namespace DBMV;
using LOAD::MVNO;

static constexpr Code movement_tools = id("xbut");
static constexpr Code row_tools = id("rbut");

namespace {
// Buttons count from 1, and idle() gives button n the bit n - 1. RowTool starts from 1 as well, so
// a button's number means something only together with its group's code.
enum MovementTool { print_movement = 1, summary, labels };
enum RowTool {
    row_lots = 1,
    row_details,
    all_lots,
    supplier_prices,
    last_prices
};  // the prices by their keys alone
}

std::unique_ptr<CardLogic> new_movement_card()
{
    return std::make_unique<MovementCard>();
}

void movement_causals_lookup(ListLogic& list)
{
    // A causal suits when MvReadChkCau answers 0 for the open card's type, the same test that
    // take_causal() and check() apply.
    offer_suitable(list, TBCM::code, DBMV::code,
        [](CardLogic& card, const std::string& causal) { return MvReadChkCau(causal, card.type()); });
}

void movement_parties_lookup(ListLogic& list)
{
    list.archive = DBCF::code;
    // The card is looked up each time the list is asked for, so the parties follow the causal that
    // stands in the card at that moment.
    list.in_its_place = [](Code) -> FieldLists {
        const CardWindow* const asking = open_card_window(*getnamedarchinfo(DBMV::code));
        const std::string letter
            = asking ? letter_of_party(MVReadCau(asking->card.logic->text(DBMV::causal))) : "";
        // Without an open card, or with a causal that names no kind of party, no other list takes
        // the place of the usual one.
        if (letter.empty())
            return {};
        const auto [likelier, other] = lists_of_parties(letter);
        return {.lists = {likelier, other}, .otherwise = other};
    };
}

std::int32_t NextMVRegNum()
{
    return next_card_number(SYST::last_movement);
}

std::int32_t MvReadChkCau(std::string_view causal, int kind)
{
    // Answers 0 when the causal is of this kind of movement and a refusal otherwise, so it serves
    // both as a check of the field and as a filter of the list.
    return tipo_mov_mag(MVReadCau(causal)) == kind ? 0 : refusal::reason_of_other_kind;
}

// The date of the last new movement since the company was opened.
static DayNumber& defdate()
{
    static std::tuple<std::string, std::int32_t, std::int32_t, bool> opened;
    static DayNumber date = 0;
    const decltype(opened) now {zrt_udp.company_file, zrt_udp.id, zrt_udp.company, zrt_udp.previous_year};
    // The exchange stores the present company and compares it with the former one in one step.
    // After a change of company or year the date falls back to 0, which new_card() takes for none.
    // The answer is a reference because after_save() writes through it.
    if (std::exchange(opened, now) != now)
        date = 0;
    return date;
}

// Why a stored movement can only be looked at; 0 when it can be changed.
static std::int32_t reason_to_keep(RecordView<Stored> head)
{
    // The first reason found is the one the card shows, so a movement of another year is called
    // that even if it is also final or automatic.
    if (head[previous_year] != zrt_udp.previous_year)
        return refusal::of_other_year;
    // The last final day is itself final: with movements final to 31 March, one of 31 March is
    // kept and one of 1 April can be changed. The status is read afresh, as the day may have been
    // moved while the card was open.
    if (head[DBMV::date] <= fresh_status()[SYST::movements_final_to])
        return refusal::final_movement;
    return head[automatic] ? refusal::automatic_movement : 0;
}

// ---- The head

std::int32_t check_day_of_movement(DayNumber day)
{
    if (day > today())
        return refuse_later_day();
    // Together with the test above, this leaves the days from the one after the final day up to
    // today.
    return day <= fresh_status()[SYST::movements_final_to] ? refusal::movements_final : 0;
}

std::int32_t MovementCard::check_date()
{
    return blank(DBMV::date) ? refusal::date_missing : check_day_of_movement((*this)[DBMV::date]);
}

std::int32_t MovementCard::take_date()
{
    // A blank date passes while the card is being filled in; check() calls check_date() directly
    // and refuses it at the save.
    if (const std::int32_t refused = blank(DBMV::date) ? 0 : check_date())
        return refused;
    lines().date_has_changed();
    // terms_before still has the former date here, as follow_proposal() renews it only at the end.
    // If both dates were 3 May and the movement goes to 5 May, the accounting date goes along; had
    // it been set to 10 May, it would stay.
    if (blank(accounting_date) || (*this)[accounting_date] == terms_before.date)
        set(accounting_date, (*this)[DBMV::date]);
    return follow_proposal();
}

std::int32_t MovementCard::take_causal()
{
    if (const std::int32_t refused = blank(DBMV::causal) ? 0 : MvReadChkCau(text(DBMV::causal), type()))
        return refused;
    const auto reason = find_record(TBCM::by_code(text(DBMV::causal)));
    // A deposit is weighed against the causal that was there before, still found in terms_before.
    // This must therefore come ahead of follow_proposal(), which replaces it.
    const auto stays = [&](const auto& deposit, GoodsSide side) {
        return keeps_shelf(text(deposit), side, terms_before.causal, reason);
    };
    // Goods arrive somewhere in everything but an unload, and leave somewhere in everything but a
    // load. A transfer passes through both blocks, and each side is kept or replaced by itself.
    if (type() != unload && !stays(to_deposit, GoodsSide::arrives)) {
        set(to_warehouse, proposed_warehouse(reason[TBCM::to_warehouse]));
        set(to_deposit, reason[TBCM::to_deposit]);
    }
    if (type() != load && !stays(from_deposit, GoodsSide::leaves)) {
        set(from_warehouse, proposed_warehouse(reason[TBCM::from_warehouse]));
        set(from_deposit, reason[TBCM::from_deposit]);
    }
    return follow_proposal();
}

std::int32_t MovementCard::follow_proposal()
{
    const MovementRows::Terms now = lines().terms();
    // Equal terms leave the rows alone, so a field typed again with the same value doesn't disturb
    // them.
    if (now == terms_before)
        return 0;
    // On a failure terms_before stays as it was. The difference remains visible, and the next
    // change of a term tries again with the same starting point.
    if (const std::int32_t unread = lines().follow_proposal(terms_before))
        return unread;
    terms_before = now;
    return 0;
}

// What came with a party that is corrected now goes with him.
std::int32_t MovementCard::take_party()
{
    const auto partner = find_record(DBCF::by_code(text(party)));
    // A party that isn't found changes nothing, and party_before goes on naming the last one that
    // was.
    if (!partner)
        return 0;
    // The former party is needed three times below: for the orders, for the rows and for the
    // destination. party_before must hold the new one by the next change.
    const std::string former = std::exchange(party_before, text(party));
    if (former != text(party))
        lines().leave_orders_of_others(terms_before);
    lines().metto_ag_in_rows(former);
    // A destination that was typed apart from the party stays; one that was blank or merely
    // repeated the former party goes along. The terms below are taken from the new party in any
    // case.
    if (blank(destination) || text(destination) == former)
        set(destination, text(party));
    set(transport_mode, partner[DBCF::transport_mode]);
    set(delivery_terms, partner[DBCF::delivery_terms]);
    set(payment, partner[DBCF::payment]);
    set(intra_eu, is_intra_eu(partner));
    return follow_proposal();
}

static std::int32_t check_deposit(CardLogic& card)
{
    // With the causal or the deposit still blank there is nothing to compare, so the fields can be
    // filled in either order.
    return card.blank(DBMV::causal) || card.blank(to_deposit)
        ? 0
        : chkdep(card[to_deposit], MVReadCau(card[DBMV::causal]));
}

static bool has_come_with_note(CardLogic& card)
{
    // The same day will do: goods entered on 5 May may have a note of 5 May or earlier, not of 6
    // May. Without a movement date the test waits.
    return card.blank(DBMV::date) || card[note_date] <= card[DBMV::date];
}

static bool was_invoiced_after_note(CardLogic& card)
{
    return card.blank(invoice_date) || card[invoice_date] >= card[note_date];
}

// Each date was right when it was typed; another may have been corrected since.
std::int32_t MovementCard::check_papers()
{
    if (has_come_with_note(*this) && was_invoiced_after_note(*this))
        return 0;
    // A new card is compared with an empty record, so dates typed into it count as changed. For a
    // stored one, an old disorder among the dates doesn't stop a save that leaves all three as
    // they were.
    const auto before = card->is_new() ? Record<Stored>() : record_by_id<Stored>(card->id());
    const auto is_as_stored = [&](const auto& field) { return (*this)[field] == before[field]; };
    if (is_as_stored(DBMV::date) && is_as_stored(note_date) && is_as_stored(invoice_date))
        return 0;
    if (!has_come_with_note(*this))
        return refuse_at(note_date, refusal::delivery_after_entry);
    return was_invoiced_after_note(*this) ? 0 : refuse_at(invoice_date, refusal::invoice_before_delivery);
}

void MovementCard::rules(Rules& r)
{
    r.changed(DBMV::date, [this](CardLogic&) { return take_date(); });
    r.changed(DBMV::causal, [this](CardLogic&) { return take_causal(); });
    // The party has two rules, the question first: take_party() replaces party_before and drops
    // the orders of others, after which the former state is no longer there to ask about.
    r.changed(party, [this](CardLogic&) { return ask_first(*this, lines().check_party()); });
    r.changed(party, [this](CardLogic&) { return take_party(); });
    r.changed(to_deposit, check_deposit);
    r.changed(MVNO, [this](CardLogic&) { return blank(MVNO) ? 0 : get_mov_from_ord(*this, (*this)[MVNO]); });
    r.test(note_date, has_come_with_note, refusal::delivery_after_entry);
    r.test(invoice_date, was_invoiced_after_note, refusal::invoice_before_delivery);
    r.links({accounting_date, entry, MVNO, invoice_number, invoice_date});
    if (type() != load)  // a load asks about its supplier's note
        r.links({note_number, note_date});
    r.saving([this](CardLogic&) { return ask_about_goods(); });
    r.on({DBMV::causal, to_warehouse, to_deposit, from_warehouse, from_deposit},
        [this](CardLogic&) { lines().Mov_Upd_Status(); });
    // Only the side from which goods leave is listed here, with the causal and the party; a change
    // of the side where they arrive concerns the status above but not this.
    r.on({DBMV::causal, party, from_warehouse, from_deposit},
        [this](CardLogic&) { lines().shelf_has_changed(); });
}

void MovementCard::row_rules(RowRules& r)
{
    // The rows' part is made for this card before lines() is used to add its rules.
    of_rows.emplace(*this);
    lines().add_rules(r);
}

// ---- Between record and forms

int MovementCard::stored_type()
{
    return stored()[kind];
}

void MovementCard::new_card(bool copy)
{
    set(DBMV::number, NextMVRegNum());
    if (copy)
        lines().take_boxes_of_today();
    // An unattended copy stops here with its number and boxes renewed. Its date and terms are left
    // to whoever fills it in.
    if (copy && unattended())  // a sheet says the day of its copies
        return;
    // With movements final to 31 March, a last typed date of 12 March would be refused at the
    // save, so the proposed day is used instead. The 0 of a company just opened falls under the
    // same test.
    const bool is_closed
        = defdate() <= company_status()[SYST::movements_final_to];  // since then, or it has none
    set(DBMV::date, is_closed ? rules::proposed_day() : defdate());
    // A fresh card starts from to_form(), which takes its terms as the starting point. A copy
    // doesn't, as its terms_before must still show what the copied rows were priced by, or
    // follow_proposal() would see no difference.
    if (!copy)
        return to_form(false);
    lines().date_has_changed();
    ignore(follow_proposal(), "prices that can't be read now follow the next change");
}

void MovementCard::to_form(bool)
{
    is_viewed = !card->is_new();
    // What was agreed to belongs to one card; the next one read into this window must be asked
    // anew.
    agreed_questions.clear();
    note_party();
    date_as_read = (*this)[DBMV::date];
    // The terms as read become the starting point, so that opening a stored movement doesn't count
    // as a change and its rows keep their prices.
    terms_before = lines().terms();
    const std::int32_t reason = card->is_new() ? 0 : reason_to_keep(stored());
    const Result loaded = lines().load();
    // Lots that couldn't be read lock the card whatever the other reason says, even a new one:
    // saved in that state, it would be written without knowing them.
    arch_lock(loaded.ok() ? reason : refusal::lots_unreadable);
}

void MovementCard::to_card()
{
    RecordRef<Stored> head = stored();
    head.set(kind, type());
    // take_date() fills the accounting date as a date is typed; this catches a card whose date was
    // set in another way, or whose accounting date was emptied.
    if (head.blank(accounting_date))
        head.set(accounting_date, head[DBMV::date]);
    // The year is marked once, when the movement is made. reason_to_keep() compares it later with
    // the year that is open, so a correction must not rewrite it.
    if (card->is_new())
        head.set(previous_year, zrt_udp.previous_year);
}

// ---- Saving and deleting

std::int32_t MovementCard::check()
{
    if (lock_reason)
        return lock_reason;
    // The kind can be shown but not saved here; heading() tells the user what to register in its
    // place.
    if (type() == between_warehouses)
        return refusal::warehouses_not_here;
    if (const std::int32_t refused = check_date())
        return refuse_at(DBMV::date, refused);
    // Asked only of loads and unloads and only with a window; transfers may carry order rows
    // without a party.
    for (const Row& row : rows())  // the order's party has sent them, or gets them
        if (window && type() <= unload && blank(party) && row[DBRM::order] != 0)
            return refuse_at(party, refusal::value_needed);
    if (const std::int32_t refused = check_papers())
        return refused;
    if (const std::int32_t refused = MvReadChkCau(text(DBMV::causal), type()))
        return refuse_at(DBMV::causal, refused);
    // An unload has no deposit where goods arrive, so there is none to check.
    if (const std::int32_t refused = type() == unload ? 0 : check_deposit(*this))
        return refuse_at(to_deposit, refused);
    // check() runs again at each try to save, hence ask_once(): the agreed answer holds while the
    // question's text stays the same.
    if (const std::int32_t answer
        = ask_once(question_about_same_deposit(text(DBMV::causal), text(from_deposit), text(to_deposit)),
            to_deposit))
        return answer;
    if (const std::int32_t answer = ask_who_gives_back())
        return answer;
    return lines().check_orders();
}

void MovementCard::refused_by_database(std::int32_t why)
{
    // Between deposits the card has one warehouse for both sides, so a missing source warehouse is
    // shown at to_warehouse, the field that the user can see.
    const bool has_one_warehouse = type() == between_deposits;
    const std::pair<std::int32_t, FieldId> places[]
        = {{refusal::source_warehouse_missing, has_one_warehouse ? to_warehouse : from_warehouse},
            {refusal::source_deposit_missing, from_deposit},
            {refusal::target_warehouse_missing, to_warehouse}, {refusal::target_deposit_missing, to_deposit}};
    for (const auto& [missing, field] : places)
        if (why == missing)
            refuse_at(field, why);
}

// Some may have got other goods: where many movements have these articles, it is quicker to read all.
static std::set<std::string> find_who_got(const std::set<std::string>& articles, const std::string& deposit)
{
    std::set<std::string> parties;
    const auto note = [&](RecordView<Stored> movement) {
        if (movement[kind] == between_deposits && movement[to_deposit] == deposit && !movement.blank(party))
            parties.insert(movement[party]);
    };
    // The limit grows with the archive: of 4000 movements, 100 + 4000 / 8 = 600 may be read
    // singly. The 601st different one makes the search give up its numbers and read the whole
    // archive by date.
    const int few = 100 + numinfile_from_status(code) / 8;
    // A set, as one movement may have several rows of these articles and must count towards the
    // limit only once.
    std::set<std::int32_t> movements;
    for (const std::string& article : articles)
        for (const auto& row : scan(DBRM::by_article(article)))
            if (movements.insert(row[DBRM::head]); std::ssize(movements) > few) {
                for (const auto& movement : scan(by_date()))
                    note(movement);
                return parties;
            }
    for (const std::int32_t number : movements)
        database::will_find(by_number(number));
    for (const std::int32_t number : movements)
        note(find_record(by_number(number)));
    return parties;
}

// Of several who have such goods on trial or on hire, the wrong one would keep them by the books.
std::int32_t MovementCard::ask_who_gives_back()
{
    const std::string from = text(from_deposit);
    // The question makes sense only for a new transfer without a party that takes goods out of a
    // deposit held by others and really moves them elsewhere.
    if (!window || !card->is_new() || type() != between_deposits || !blank(party)
        || update_tbde_stuff().kind_of(from) != rules::DepositKind::with_others || text(to_deposit) == from)
        return 0;
    std::set<std::string> articles;
    for (const Row& row : rows())
        if (const std::string article = row[DBRM::article]; rules::names_article(article))
            articles.insert(article);
    std::string names;
    int having = 0;
    for (const std::string& customer : find_who_got(articles, from)) {
        std::map<std::string, Lent> lent;
        if (const Result read = read_lent_goods(customer, Lending::on_trial, lent); !read.ok())
            return read.code;
        // An article the customer doesn't have gets an empty entry from lent[article], whose
        // pieces are not above zero. One article still with him is enough to count him.
        if (std::ranges::any_of(
                articles, [&](const std::string& article) { return lent[article].pieces.sign() > 0; })) {
            add_to_list(names, find_record(DBCF::by_code(customer))[DBCF::CFDE]);
            ++having;
        }
    }
    // With one holder, or none, there is nobody to confuse, so the save goes on without a
    // question. From two upwards all their names are shown.
    return having < 2
        ? 0
        : ask_before_save(*this,
            "Questa merce è da " + names + ": scrivi chi la restituisce. Vuoi salvare senza il suo nome?",
            party);
}

// Who has agreed isn't asked again at his next try, where something else was to be mended.
std::int32_t MovementCard::ask_once(const std::string& question, FieldId field)
{
    // The text itself is the key. If the party or a deposit changes, the question reads
    // differently and is asked again.
    const std::int32_t answer
        = agreed_questions.contains(question) ? 0 : ask_before_save(*this, question, field);
    if (answer == 0)
        agreed_questions.insert(question);
    return answer;
}

static bool is_of_same_note(CardLogic& card, RecordView<Stored> other)
{
    // Without a number of its own the card matches no note; two blank numbers must not count as
    // one note.
    if (card.blank(note_number) || other[note_number] != card.text(note_number))
        return false;
    // Where both have a date, the dates decide alone: note 12 of 3 May and note 12 of 9 May are
    // two notes. Only when one date is missing does the year of the movements stand in for it.
    if (!card.blank(note_date) && !other.blank(note_date))
        return other[note_date] == card[note_date];
    // Return passes the note's date by, so one desk may lack it. Suppliers begin anew each year.
    return calendar_date(other[DBMV::date]).year == calendar_date(card[DBMV::date]).year;
}

// A colleague, or the note's second copy, may have brought the same goods.
std::int32_t MovementCard::ask_about_delivery_note()
{
    if (!window || !card->is_new() || type() != load || blank(party) || blank(note_number))
        return 0;
    auto movements = scan(DBMV::by_party(text(party)));
    for (const auto& other : movements) {
        // The first load that matches ends the search with its answer, so one question is put even
        // if several movements have this note.
        if (other[kind] != load || !is_of_same_note(*this, other))
            continue;
        const std::string day = day_in_words((*this)[note_date]);
        const std::string question = "Il DdT " + text(note_number) + (day.empty() ? "" : " del " + day)
            + " di " + find_record(DBCF::by_code(text(party)))[DBCF::CFDE] + " è già nel carico "
            + std::to_string(other[DBMV::number]) + ". Vuoi continuare ugualmente?";
        return ask_once(question, note_number);
    }
    // Reached when no load matched. A scan that broke off gives its error here, so that an unread
    // archive isn't taken for one without duplicates.
    return movements.result().code;
}

// Before anything is checked that follows from the answers.
std::int32_t MovementCard::ask_about_goods()
{
    // A locked card gets no questions; check() refuses it with the reason anyway.
    if (lock_reason)
        return 0;
    if (const std::int32_t answer = ask_about_delivery_note())
        return answer;
    if (const std::int32_t answer = ask_about_orders(*this))
        return answer;  // what comes back from a customer isn't bought
    return window ? ask_once(question_about_party(text(party), text(DBMV::causal)), party) : 0;
}

std::int32_t MovementCard::ask_about_returns()
{
    if (!window || type() != load)
        return 0;
    // This question about lots comes first and by itself; the one about quantities below is put
    // only after it has been answered.
    if (is_return(text(DBMV::causal)))
        if (const std::int32_t answer = ask_before_save(
                *this, lines().lots().question_about_others_than_sent_to(text(party)), DBRM::quantity))
            return answer;
    ReturnedGoods goods {.party = text(party),
        .causal = text(DBMV::causal),
        .date = (*this)[DBMV::date],
        .were_told_apart = true};
    // Rows with an order are left out, so a load made only of ordered goods brings no articles to
    // the question.
    for (const Row& row : rows())
        if (row.blank(DBRM::order))  // what was ordered is bought
            goods.add(row[DBRM::article], row[DBRM::fiscal_quantity]);
    const auto before = card->is_new() ? Record<Stored>() : record_by_id<Stored>(card->id());
    std::string question;
    if (const Result read = question_about_returned_goods(goods, before, question); !read.ok())
        return read.code;
    // Only when nothing has been found so far, and only for a new return with a party, is the load
    // also compared with the return papers. It is dressed up as such a paper, so that find() can
    // look for its like.
    if (question.empty() && card->is_new() && is_return(goods.causal) && !goods.party.empty()) {
        ReturnPaper now;
        now.is_load = now.is_stocked = true;
        now.date = goods.date;
        for (const auto& [article, pieces] : goods.pieces)
            now.goods[article].pieces = pieces;
        ReturnPapers papers;
        // The same day stands at both ends: only papers of that party on the day of the load are
        // read.
        if (const Result read = papers.read(goods.party, goods.date, goods.date); !read.ok())
            return read.code;
        question = question_about(papers.find(now), goods.party);
    }
    return ask_before_save(*this, question, DBMV::causal);
}

// Ours that come back from a trial or from work are those that went there.
std::int32_t MovementCard::ask_about_others_than_lent()
{
    if (!window || !card->is_new() || type() != between_deposits || blank(party) || !lines().lots().in_use())
        return 0;
    const GoodsPlace from {text(to_warehouse), text(from_deposit)};  // the form has one warehouse for both
    std::map<std::string, Lent> lent;
    if (const Result read = read_lent_goods(text(party), Lending::or_for_work, lent, from); !read.ok())
        return read.code;
    std::map<std::string, Lots> known;
    // Lots are held against the user only where they account for every piece. With 5 pieces lent
    // but lots known for 3, the other 2 could be any, so the article is left out.
    for (const auto& [article, goods] : lent)
        if (goods.pieces.sign() > 0 && quantity_of(goods.lots) == goods.pieces)
            known.emplace(article, goods.lots);
    return ask_before_save(
        *this, lines().lots().question_about_others_than(known, text(party)), DBRM::quantity);
}

// Two desks write down one delivery, and one of them at least without its number, or one transfer.
bool MovementCard::may_be_loaded_elsewhere(RecordView<Stored> other)
{
    // For a load the supplier must be known; for a transfer the warehouse and both deposits must
    // agree. Movements noted here by after_save() are passed over, as the same desk knows what it
    // has entered. The goods are compared last, once the cheaper tests have passed.
    return arch_scheda_is_new() == 1
        && (type() == load ? rules::is_supplier(text(party))
                           : other[to_warehouse] == text(to_warehouse)
                    && other[from_deposit] == text(from_deposit) && other[to_deposit] == text(to_deposit))
        && (blank(note_number) || other.blank(note_number)) && !is_known_here(DBMV::code, other[DBMV::number])
        && has_same_goods(
            other, pieces_by_article(rows(), DBRM::article, DBRM::fiscal_quantity), lines().lots());
}

std::int32_t MovementCard::ask_about_same_delivery()
{
    if (!window || !card->is_new() || type() == unload || (type() == load && blank(party)))
        return 0;
    const PiecesByArticle typed = typed_goods(rows(), DBRM::article, DBRM::fiscal_quantity, DBRM::order);
    std::string question;
    const DayNumber day = (*this)[DBMV::date];
    // Goods that came without their delivery note are loaded already on the day on which it comes.
    const DayNumber first = type() == load && !blank(note_date) ? (*this)[note_date] : day;
    for (const auto& other : scan_between(DBMV::by_date(first), DBMV::by_date(day))) {
        if (!question.empty())
            break;
        if (other[kind] != type() || other[party] != text(party)
            || is_of_same_note(*this, other))  // which was asked about
            continue;
        const std::string where = "movimento " + std::to_string(other[DBMV::number]);
        const bool is_of_day = other[DBMV::date] == day;
        if (is_of_day)
            question = question_about_same_delivery(other, typed, lines().lots(), where);
        // On an earlier day only a movement without a note number counts, since one with a number
        // has its own paper. On the same day this is the second attempt, after the closer
        // comparison above found nothing to ask.
        if (question.empty() && (is_of_day || other.blank(note_number)) && may_be_loaded_elsewhere(other))
            question = "La stessa merce è già nel " + where
                + (is_of_day ? ", dello stesso giorno" : " del " + day_in_words(other[DBMV::date]))
                + ". Vuoi registrare anche questo?";
    }
    return ask_before_save(*this, question, party);
}

std::int32_t MovementCard::ask_about_former_trial()
{
    if (!window || card->is_new())
        return 0;
    const auto before = record_by_id<Stored>(card->id());
    // What still goes to the same party and deposit after the correction. If the causal, party or
    // deposit has changed, it stays empty, and all that the stored transfer brought there counts
    // as gone.
    PiecesByArticle stay;
    if (is_transfer(text(DBMV::causal)) && text(party) == before[party]
        && text(to_deposit) == before[to_deposit])
        stay = pieces_by_article(rows(), DBRM::article, DBRM::fiscal_quantity);
    std::string question;
    if (const Result read = question_about_former_trial(
            before, stay, "Ciò che torna ora va in un altro trasferimento.", question);
        !read.ok())
        return read.code;
    return ask_before_save(question);
}

std::int32_t MovementCard::checked()
{
    // The first answer that isn't 0 ends the save, and later questions wait for the next try.
    // These aren't kept among agreed_questions, as they depend on rows that may change in between.
    if (const std::int32_t answer = ask_about_year(*this, "la merce", DBMV::date, date_as_read))
        return answer;
    if (const std::int32_t answer = ask_about_returns())
        return answer;
    if (const std::int32_t answer = ask_about_others_than_lent())
        return answer;
    if (const std::int32_t answer = ask_about_former_trial())
        return answer;
    return ask_about_same_delivery();
}

Result MovementCard::writing()
{
    return lines().lots().write(stored());
}

void MovementCard::after_save(bool was_new)
{
    // Only a new movement moves the date to propose; correcting one of last month must not send
    // the next new card back there.
    if (was_new && !unattended())  // nobody has typed that one's
        defdate() = (*this)[DBMV::date];
    // may_be_loaded_elsewhere() passes these numbers over, so that two like deliveries entered at
    // this desk aren't taken for a colleague's.
    if (was_new)
        note_known_here(DBMV::code, card->number());
}

std::int32_t MovementCard::may_delete(std::int32_t movement)
{
    const auto head = record_by_id<Stored>(movement);
    if (!head)
        return 0;
    // The first answer wins: a reason to keep the movement comes before the warning about carried
    // stock, and the lending is looked at only where neither applies.
    const std::int32_t reason = reason_to_keep(head);
    if (reason == 0 && head[carries_over])
        return warning::stock_carried_over;
    return reason != 0 ? reason : may_delete_lending(head);
}

// ---- The window

Heading MovementCard::heading()
{
    // Indexed by the type less one, so types must run from 1 to 4: 1 gives Carico, 2 Scarico, and
    // the two kinds of transfer share one word.
    static constexpr std::string_view kinds[] = {"Carico", "Scarico", "Trasferimento", "Trasferimento"};
    Heading heading {std::string(kinds[type() - 1]) + " " + std::to_string((*this)[DBMV::number])};
    if (const auto partner = find_record(DBCF::by_code(text(party))))
        heading.name += " · " + partner[DBCF::CFDE];
    heading.line = card->is_new() && type() == between_warehouses
        ? "Non si salva da questa scheda: registra uno scarico da un magazzino e un carico nell'altro"
        : find_record(TBCM::by_code(text(DBMV::causal)))[TBCM::CMDE];
    // Other locks, such as unreadable lots, have no chip.
    if (lock_reason == refusal::automatic_movement)
        heading.chip = "Automatico";
    else if (lock_reason == refusal::final_movement)
        heading.chip = "Definitivo";
    else if (lock_reason == refusal::of_other_year)
        heading.chip = "Altro esercizio";
    return heading;
}

// Colleagues move the same goods while the card is open.
void MovementCard::follow_stock()
{
    if (!has_stock_moved(stock_seen))
        return;
    // A stored movement keeps the boxes it was saved with; only a new one takes those of today.
    // The status shown is renewed for both.
    if (card->is_new())
        lines().take_boxes_of_today();
    lines().Mov_Upd_Status();
}

void MovementCard::become_transfer(const std::map<std::string, Lent>& lent)
{
    // Needs at least one entry, which idle() makes sure of. The causal, warehouse and deposits of
    // the whole transfer are taken from the first article.
    const Lent& goods = lent.begin()->second;
    struct Typed {
        std::string article, unit, reference, agreement;
        rules::RowQuantity quantity;
        Lots lots;
    };
    // begin() starts another card in this same window, so the rows and the head are copied out
    // before it is called. Rows that name no article are not carried over.
    std::vector<Typed> all;
    for (const Row& row : rows())
        if (rules::names_article(row[DBRM::article]))
            all.push_back({row[DBRM::article], row[DBRM::unit], row[DBRM::reference], row[DBRM::agreement],
                row[DBRM::quantity], row.extra<KeptLots>().lots});
    const Record<Stored> before = lines().head();
    CardWindow& own_window = *open_card_window(*archive);
    own_window.begin(between_deposits);
    // Setting a field and then calling typed() lets its rules run as if the user had entered it; a
    // refusal is passed over here and left to the checks of the save.
    const auto type = [this](const auto& field, const auto& value) {
        set(field, value);
        ignore(typed(field), "the card had it");
    };
    // The order matters: the causal's rule proposes warehouses and deposits, so these are typed
    // after it, or the proposal would replace them.
    type(DBMV::date, before[DBMV::date]);
    type(DBMV::causal, goods.causal);
    type(party, std::string(before[party]));
    type(from_warehouse, goods.warehouse);
    type(to_warehouse, goods.warehouse);
    // The way is turned round: what had gone from deposit A to B now leaves B and arrives in A.
    type(from_deposit, goods.to);
    type(to_deposit, goods.from);
    const auto keep = [&](const auto&... fields) { (set(fields, before[fields]), ...); };
    // Put back after the party was typed, because take_party() fills in destination, payment,
    // transport and delivery terms from the party's record and would overwrite those of the load.
    keep(note_number, note_date, invoice_number, invoice_date, accounting_date, DBMV::entry, payment, agent,
        zone, agreement, destination, delivery_terms, transport_mode, transport_costs, intra_eu);
    for (const Typed& typed : all) {
        Row& row = rows().add();
        const auto type_in_row = [&row](const auto& field, const auto& value) {
            row.set(field, value);
            ignore(row.typed(field), "the card had it");
        };
        type_in_row(DBRM::article, typed.article);
        type_in_row(DBRM::unit, typed.unit);
        // The lots go in between: after the article and unit have been typed, and before the
        // quantity, whose rules then meet a row that has its lots.
        row.extra<KeptLots>().lots = typed.lots;
        type_in_row(DBRM::quantity, typed.quantity);
        row.set(DBRM::reference, typed.reference);
        row.set(DBRM::agreement, typed.agreement);
    }
    // Needs the finished rows, as the lots are sought for the total pieces of each article and not
    // row by row.
    lines().lots().propose(
        lots_of_all(lent, pieces_by_article(rows(), DBRM::article, DBRM::fiscal_quantity)));
    // The fields were filled in by code, so the card is marked as changed by hand; the transfer
    // exists only once it is saved.
    changed = true;
    own_window.tell("Torna dal deposito " + goods.to + " al " + goods.from + ": salva questo trasferimento.");
}

void MovementCard::idle()
{
    // coming_back is emptied before the transfer is begun, so the change happens once even if
    // idle() is called again meanwhile. Buttons and stock wait for the next round.
    if (const auto lent = std::exchange(coming_back, {}); !lent.empty())
        return become_transfer(lent);
    follow_stock();
    // Button 3 becomes 1 << 2 = 4; the masks of several buttons are joined into one number for
    // press().
    const auto mask = [](int tool, bool possible) { return possible ? 1u << (tool - 1) : 0; };
    const Row& row = rows().current();
    // A card that is only being viewed still offers the lots to a user who may modify movements;
    // open_lots() and assign_lots() call edit() before they touch anything.
    const bool can_change = !lock_reason && (!is_viewed || get_permission(DBMV::code, right::modify) != 0);
    press(movement_tools,
        mask(print_movement, !rows().empty() || is_viewed)
            | mask(summary, is_viewed && (type() == load || type() == unload))
            | mask(labels, !rows().empty()));
    press(row_tools,
        mask(row_lots, can_change && lines().lots().takes_lots(row)) | mask(row_details, row.filled())
            | mask(all_lots, can_change && lines().lots().may_assign()));
}

static bool is_command_held()
{
    return platform::held_modifiers() & platform::modifier::command;
}

void MovementCard::print()
{
    // The key is read before saving, which may put questions; by the time they are answered it
    // would have been let go.
    const bool with_summary = is_command_held();
    // Printing goes by the stored record. A changed card is therefore saved first and not printed
    // if that fails, and a new one without changes has nothing to print.
    if (holder->arch_modified() ? holder->save_and_stay() : !card->is_new())
        print_one_mv(card->id(), with_summary ? WithSummary::yes : WithSummary::no);
}

void MovementCard::print_labels()
{
    if (is_command_held())
        print_shop_window_labels(lines().as_shown().rows);
    else
        print_movement_labels(lines().as_shown());
}

void MovementCard::open_lots()
{
    // The row is remembered by number, since edit() may load the rows again; afterwards it is
    // looked up anew, if there are still that many.
    const int number = rows().current().number();
    if (lock_reason != 0 || !lines().lots().takes_lots(rows().current()))
        return platform::beep();
    if (holder->edit() && number <= rows().count())
        changed |= lines().lots().open_loma(rows()[number]);
}

void MovementCard::assign_lots()
{
    if (lock_reason != 0 || !lines().lots().may_assign())
        return platform::beep();
    if (!holder->edit())
        return;
    // The lots assigned are only in the card so far, so it is marked as changed and needs saving.
    open_card_window(*archive)->tell(lines().lots().assign());
    changed = true;
}

void MovementCard::command(Code object, int button)
{
    // The group is tested along with the number because both count from 1: button 2 is row_details
    // in one and summary in the other. The last row_tools branch takes what is left of that group,
    // so none of it falls through to the movement's buttons.
    if (object == row_tools && button == row_lots)
        open_lots();
    else if (object == row_tools && button == all_lots)
        assign_lots();
    else if (object == row_tools && button == supplier_prices)
        lines().reprice(MovementRows::Price::of_first_supplier);
    else if (object == row_tools && button == last_prices)
        lines().reprice(MovementRows::Price::last_of_previous_year);
    else if (object == row_tools)
        edit_row_details(rows().current(), type(), is_viewed ? only_viewed : lock_reason);
    else if (button == print_movement)
        print();
    else if (button == summary)
        print_mv_part(card->id());
    else if (button == labels)
        print_labels();
}

bool MovementCard::key(const platform::Event& event)
{
    const bool is_shifted = event.modifiers & platform::modifier::shift;
    const int tool = event.key == platform::Key::f3 ? (is_shifted ? all_lots : row_lots)
        : event.key == platform::Key::f8            ? row_details
                                                    : 0;
    // A lone row must be filled for its lots or details; all_lots works on the whole card and
    // needs no current row. The beep counts as handling the key, so it isn't passed on.
    if (tool != 0 && tool != all_lots && !rows().current().filled())
        return platform::beep(), true;
    if (tool != 0)
        return open_card_window(*archive)->used(row_tools, tool);
    // Stricter than in idle(): the price keys work only in a card already open for changes, never
    // in one being viewed. Otherwise they fall through and the key counts as not used.
    const bool can_change = !is_viewed && !lock_reason;
    // Among the arrows below, the one with shift is tested before the plain one, which would
    // otherwise catch it too. A new card has no stored bytes, so its head is taken from the rows
    // as shown.
    if (key_is_cmd_char(event, '$') && can_change)
        open_card_window(*archive)->used(row_tools, supplier_prices);
    else if (key_is_cmd_char(event, '@') && can_change)
        open_card_window(*archive)->used(row_tools, last_prices);
    else if (key_is_cmd_arrow(event) == up_arrow && key_is_shift_arrow(event))
        apri_ml_from_mv(card->id());
    else if (key_is_cmd_arrow(event) == up_arrow)
        apri_df_from_mv(card->is_new() ? lines().as_shown().head : Record<Stored>(card->bytes()));
    else if (key_is_cmd_arrow(event) == down_arrow)
        apri_or_from_mv(rows().current().record<DBRM::Stored>());
    else
        return false;
    return true;
}

}

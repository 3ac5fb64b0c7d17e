/*
 * Finds out whether goods that a party brings in are already in stock by another paper, or are
 * ours and still stand in a deposit that he holds, and words the question for the user. The
 * party's movements are scanned and filtered, their rows are added up by article with a sign, and
 * the balance is compared with the pieces typed now. Reads are announced with will_scan or
 * will_read_record before the loops that use them, so these calls must stay ahead. A good Result
 * with an empty question means that there is nothing to ask.
 */
#include "norvo/trade/returned_goods.h"

#include "common/documents.h"
#include "database/network/servers.h"
#include "norvo/prints/selection.h"
#include "norvo/session/first_lines.h"
#include "norvo/trade/numbering.h"
#include "norvo/trade/stock_tables.h"
#include "norvo/trade/trade.h"
#include "records/DBCF.h"
#include "records/DBDF.h"
#include "records/DBLO.h"
#include "records/DBRI.h"
#include "records/DBRM.h"
#include "records/DBRT.h"
#include "records/TBCM.h"
#include "records/TBDE.h"
#include "rules/document_kind.h"

#include <algorithm>
#include <vector>

namespace norvo {

namespace {
// Stands for both sides of the sum: goods that came back, and answers that take pieces off them.
// take_out looks at article, pieces and when alone, so answers made from credit notes leave paper
// empty and date at 0.
struct Returned {
    std::string article;
    rules::Dec pieces;
    std::int32_t when = 0;  // a load's number, which tells more than its day; credit notes have only days
    std::string paper;
    DayNumber date = 0;
};
}

static constexpr int days_in_question = 92;  // what was only exchanged is never credited

bool is_return(std::string_view causal)
{
    return MVReadCau(causal).is_return();
}

// Either sign is enough: a credit note counts without any causal, and another kind of document
// counts by a causal of return.
bool takes_goods_back(TradeHead head)
{
    return kind_of(find_record(TBTD::by_code(head[&OfHead::type]))) == rules::DocumentKind::credit_note
        || is_return(head[&OfHead::causal]);
}

bool may_charge_transport(TradeHead head)
{
    // The causal must be empty: a debit note that has one is treated like a sale, and may carry
    // transport unless its causal is a return.
    const bool is_for_money_alone = head[&OfHead::causal].empty()
        && kind_of(find_record(TBTD::by_code(head[&OfHead::type]))) == rules::DocumentKind::debit_note;
    return !is_for_money_alone && !takes_goods_back(head);
}

bool is_transfer(std::string_view causal)
{
    return MVReadCau(causal).is_transfer();
}

bool is_gift(std::string_view causal)
{
    const rules::Causal does = MVReadCau(causal);
    return does.type == rules::MovementType::other_unload && !does.goods_of_others;
}

// A causal may mean it, and of goods that are elsewhere such a transfer says who has them.
std::string question_about_same_deposit(
    std::string_view causal, const std::string& from, const std::string& to)
{
    // Asks just where nothing would move: the same deposit on both sides, a causal that moves
    // between deposits, and a shelf of our own. With an empty deposit there is nothing to compare
    // yet.
    if (from.empty() || from != to || tipo_mov_mag(MVReadCau(causal)) != DBMV::between_deposits
        || !is_own_shelf(to))
        return {};
    // A causal that itself names this deposit on both sides means it so, and the user isn't asked.
    const auto reason = find_record(TBCM::by_code(causal));
    if (reason[TBCM::from_deposit] == to && reason[TBCM::to_deposit] == to)
        return {};
    return "La merce parte dal deposito " + to + " e arriva nello stesso: così non si sposta. "
        + "Vuoi salvare ugualmente?";
}

// The number shown depends on the paper: a credited load goes by its invoice number, any other by
// its own movement number, as in "nel carico 41 del ...".
static std::string paper_of(RecordView<DBMV::Stored> load, bool is_credited)
{
    return joined_words({is_credited                             ? "nella nota di credito"
                                : load[DBMV::kind] == DBMV::load ? "nel carico"
                                                                 : "nel movimento",
                            is_credited ? load[DBMV::invoice_number] : std::to_string(load[DBMV::number]),
                            "del", day_in_words(load[DBMV::date])},
        " ");
}

// An answer is for the oldest goods, and never for those that came after it.
static void take_out(std::vector<Returned>& goods, Returned answer)
{
    // One answer may use up several entries. With 5 and 3 pieces back and an answer of 6, the
    // first falls to 0, the answer to 1, and the second to 2. The entries are served in the order
    // of the list, so that order decides which goods count as answered.
    for (Returned& returned : goods) {
        if (returned.article != answer.article || returned.when > answer.when)
            continue;
        const bool is_whole = returned.pieces.compare(answer.pieces) <= 0;
        const rules::Dec pieces = is_whole ? returned.pieces : answer.pieces;
        returned.pieces = returned.pieces - pieces;
        answer.pieces = answer.pieces - pieces;
    }
}

// Those of a party that count, whose rows are read next: a client waits once for all.
static Result read_movements(
    const std::string& party, const SomeMovements& counts, std::vector<Record<DBMV::Stored>>& found)
{
    auto movements = scan(DBMV::by_party(party));
    for (const auto& movement : movements)
        if (counts(movement)) {
            // The rows are announced here but read by the caller after this scan has ended;
            // reading them inside the loop would make a client wait for each movement.
            database::will_scan(DBRM::by_head(movement[DBMV::number]));
            found.push_back(movement);
        }
    // The scan can end early on a failure, with found filled in part, so callers look at the
    // Result before they use the list.
    return movements.result();
}

// The same for the lots of their rows.
static void will_read_lots(const std::vector<Record<DBMV::Stored>>& movements)
{
    // Two loops on purpose: every scan of lot rows is announced before the first one is read, and
    // the second loop then announces the lots that those rows name.
    for (const auto& movement : movements)
        database::will_scan(DBRT::by_movement(movement[DBMV::number]));
    for (const auto& movement : movements)
        for (const auto& row : scan(DBRT::by_movement(movement[DBMV::number])))
            database::will_read_record(DBLO::code, row[DBRT::lot]);
}

// What the other side has taken in, less what this one has answered for.
static Result read_returns(const ReturnedGoods& now, std::vector<Returned>& goods)
{
    // What is a return and what an answer depends on now. For a credit note, goods are returns
    // loaded without one, and answers are credit notes that didn't load them. For a load it is the
    // reverse: goods are the loads of credit notes, and answers are the loads made without them.
    std::vector<Returned> answers;
    std::vector<Record<DBDF::Stored>> credited;
    std::set<std::int32_t> credit_notes;
    auto documents = scan(DBDF::by_party(now.party));
    for (const auto& note : documents) {
        const std::int32_t number = note[DBDF::internal_number];
        if (kind_of(note) != rules::DocumentKind::credit_note)
            continue;
        // The set must be complete before counts runs on the movements, since it decides there and
        // below whether a load belongs to a credit note.
        credit_notes.insert(number);
        // The document being written is left out, or it would answer for its own goods. A credit
        // note with a causal of return that moved its goods itself is no answer either: it has a
        // load of its own.
        if (now.by_credit_note && number != now.document
            && (note[DBDF::moved_elsewhere] || !is_return(note[DBDF::causal]))) {
            database::will_scan(DBRI::by_head(number));
            credited.push_back(note);
        }
    }
    for (const auto& note : credited)
        for (const auto& row : scan(DBRI::by_head(note[DBDF::internal_number])))
            answers.push_back({row[DBRI::article], row[DBRI::fiscal_quantity], note[DBDF::date], {}});
    const auto counts = [&](RecordView<DBMV::Stored> load) {
        const bool is_sale = load[DBMV::kind] == DBMV::unload;
        // Sales matter just to a credit note, for rows below zero with which goods came back. They
        // are cut off here by age; old returns are still read, because they must absorb the
        // answers meant for them, and are dropped by date in question_about_returned_goods.
        if (is_sale ? !now.by_credit_note || load[DBMV::date] < now.date - days_in_question
                    : load[DBMV::kind] != DBMV::load || !is_return(load[DBMV::causal]))
            return false;
        // An invoice number on a sale is enough to show that what came back with it was deducted
        // there. A load needs the number of a note as well.
        const bool came_off_invoice
            = !load.blank(DBMV::invoice_number) && (is_sale || !load.blank(DBMV::note_number));
        const bool is_its_own = now.document != 0 && load[DBMV::sales_document] == now.document;
        return !now.by_credit_note
            || !(credit_notes.contains(load[DBMV::sales_document]) || came_off_invoice || is_its_own);
    };
    std::vector<Record<DBMV::Stored>> loads;
    if (const Result read = read_movements(now.party, counts, loads); !read.ok())
        return read;
    for (const auto& load : loads) {
        const bool is_credited = credit_notes.contains(load[DBMV::sales_document]);
        const bool is_sale = load[DBMV::kind] == DBMV::unload;  // what comes back with it stands below zero
        // Days or load numbers, but the same for goods and answers within one call, since take_out
        // compares them. Credit notes have no load number, so when they are the answers the goods
        // go by day too.
        const std::int32_t when = now.by_credit_note ? load[DBMV::date] : load[DBMV::number];
        std::vector<Returned>& list = is_credited || now.by_credit_note ? goods : answers;
        for (const auto& row : scan(DBRM::by_head(load[DBMV::number]))) {
            const rules::Dec pieces = row[DBRM::fiscal_quantity];
            // Rows above zero on a sale are what he bought. Those below zero came back, and their
            // sign is turned so that 2 pieces back count as 2, as on a load.
            if (!is_sale || pieces.sign() < 0)
                list.push_back({row[DBRM::article], is_sale ? -pieces : pieces, when,
                    paper_of(load, is_credited), load[DBMV::date]});
        }
    }
    // Answers wait until all goods are listed; taken earlier, they would miss entries that are
    // read later.
    for (const Returned& answer : answers)
        take_out(goods, answer);
    return documents.result();
}

// From a deposit to itself: what brought them there was consolidated.
static bool tells_who_has_them(RecordView<DBMV::Stored> movement)
{
    return movement[DBMV::kind] == DBMV::between_deposits
        && movement[DBMV::from_deposit] == movement[DBMV::to_deposit];
}

namespace {

// What he has of ours stands in a deposit of goods with others, or in the one to which a causal takes goods
// for work: not all that are unavailable are with somebody.
class LendingMovements {
public:
    explicit LendingMovements(Lending lending, const std::optional<GoodsPlace>& only = {})
        : lending(lending)
        , only(only)
    {
        // This relies on deposits having been filled by its initializer before the constructor's
        // body runs. For the other kinds of lending for_work stays empty, so is_there finds
        // nothing in it.
        if (lending == Lending::for_work || lending == Lending::or_for_work)
            for (const auto& causal : scan(TBCM::by_code()))
                if (const std::string to = causal[TBCM::to_deposit];
                    deposits.kind_of(to) == rules::DepositKind::unavailable
                    && rules::causal_of(causal).is_transfer())
                    for_work.insert(to);
    }

    bool bring(RecordView<DBMV::Stored> movement) const
    {
        // A load from the party into such a deposit is a purchase, not something lent to him,
        // unless it is an opening balance. When lending goes by party, loads count as well.
        const bool were_sold_to_us = lending != Lending::by_party && movement[DBMV::kind] == DBMV::load
            && MVReadCau(movement[DBMV::causal]).type != rules::MovementType::initial;
        return movement[DBMV::kind] != DBMV::unload
            && is_there({movement[DBMV::to_warehouse], movement[DBMV::to_deposit]}) && !were_sold_to_us;
    }
    bool take_away(RecordView<DBMV::Stored> movement) const
    {
        // A transfer from a deposit to itself brings but takes nothing away. So 5 pieces
        // consolidated there add 5 to what he holds, where otherwise they would cancel out.
        return movement[DBMV::kind] != DBMV::load && !tells_who_has_them(movement)
            && is_there({movement[DBMV::from_warehouse], movement[DBMV::from_deposit]});
    }
    // A transfer between two places that both count does both and changes nothing in the total.
    // With a single place asked for, the same transfer does change it.
    bool change(RecordView<DBMV::Stored> movement) const { return bring(movement) != take_away(movement); }
    bool name_lots() const { return lending == Lending::by_party || keeps_lots(LotUse::moved); }

private:
    bool is_there(const GoodsPlace& place) const
    {
        if (only && place != *only)
            return false;
        const std::string& deposit = place.deposit;
        // By party the code of the deposit decides; otherwise its kind or the causals do. Goods on
        // trial stand with others, those for work in for_work, and or_for_work takes both.
        return lending == Lending::by_party
            ? get_offset_from_code_deposito(deposit) >= rules::deposits_of_others.first
            : for_work.contains(deposit)
                || (lending != Lending::for_work
                    && deposits.kind_of(deposit) == rules::DepositKind::with_others);
    }

    const Lending lending;
    const std::optional<GoodsPlace> only;
    const DepositTitles deposits = update_tbde_stuff();
    std::set<std::string> for_work;
};

}

// Call it before a LendingMovements is made: its constructor already reads the causals and the
// deposits, and the movements come next.
void will_read_lent_goods(const std::string& party)
{
    database::will_scan(TBDE::by_code());
    database::will_scan(TBCM::by_code());
    database::will_scan(DBMV::by_party(party));
}

Result read_lent_by(const SomeMovements& counts, const std::string& party, Lending lending, LentByPlace& lent)
{
    will_read_lent_goods(party);
    const LendingMovements lending_movements(lending);
    // Unlike change, this keeps transfers between two lent places, because the balance here is by
    // place: 4 pieces from one to the other give -4 there and +4 here.
    const auto moves_lent = [&](RecordView<DBMV::Stored> movement) {
        return (lending_movements.bring(movement) || lending_movements.take_away(movement))
            && counts(movement);
    };
    std::vector<Record<DBMV::Stored>> movements;
    if (const Result read = read_movements(party, moves_lent, movements); !read.ok())
        return read;
    for (const auto& movement : movements) {
        const bool arrive = lending_movements.bring(movement), leave = lending_movements.take_away(movement);
        for (const auto& row : scan(DBRM::by_head(movement[DBMV::number]))) {
            const auto add = [&](const auto& warehouse, const auto& deposit, const rules::Dec& pieces) {
                // Adds to what the map already holds, so a caller may sum several parties, and
                // must clear it when he wants one alone.
                rules::Dec& there = lent[row[DBRM::article]][{movement[warehouse], movement[deposit]}];
                there = there + pieces;
            };
            if (arrive)
                add(DBMV::to_warehouse, DBMV::to_deposit, row[DBRM::fiscal_quantity]);
            if (leave)
                add(DBMV::from_warehouse, DBMV::from_deposit, -row[DBRM::fiscal_quantity]);
        }
    }
    return 0;
}

static Result add_up_lent(const LendingMovements& lending, const std::vector<Record<DBMV::Stored>>& movements,
    std::map<std::string, Lent>& lent)
{
    const bool names_lots = lending.name_lots();
    for (const auto& movement : movements) {
        if (!lending.change(movement))
            continue;
        const bool arrives = lending.bring(movement);
        std::map<int, Lots> lots;
        if (names_lots)
            if (const Result read = lotti2dds(movement[DBMV::number], lots); !read.ok())
                return read;
        for (const auto& row : scan(DBRM::by_head(movement[DBMV::number]))) {
            Lent& goods = lent[row[DBRM::article]];
            const rules::Dec pieces = row[DBRM::fiscal_quantity];
            // The document that began the present holding is kept. With none held, 5 pieces by
            // document 7 set it to 7; 2 more by document 9 leave it at 7, unless their row belongs
            // to an order.
            if (arrives && (goods.pieces.sign() <= 0 || row[DBRM::order] != 0))
                goods.document = movement[DBMV::sales_document];
            goods.pieces = arrives ? goods.pieces + pieces : goods.pieces - pieces;
            // A row without lots finds an empty list here, and so does each row when lots aren't
            // kept, so that nothing is added.
            for (const LotEntry& lot : lots[row[DBRM::row]])
                add_lot(goods.lots, lot, arrives ? lot.quantity : -lot.quantity);
            // The last arrival wins, and tells where the goods stand and where they would go back
            // to. From stays empty for a consolidated transfer, which doesn't say where they came
            // from; way_back_of then leaves the destination out.
            if (arrives)
                goods.from = tells_who_has_them(movement) ? "" : movement[DBMV::from_deposit],
                goods.to = movement[DBMV::to_deposit], goods.warehouse = movement[DBMV::to_warehouse],
                goods.causal = movement[DBMV::causal];
        }
    }
    // They may have come back by a movement that doesn't name him.
    for (auto& [code, goods] : lent) {
        const auto article = find_record(DBMG::by_code(code), get_magaref_from_code(goods.warehouse));
        // The balance is lowered, never raised: 10 pieces by the movements but 6 in stock leave 6.
        // The stock is that of the deposit of the last arrival.
        if (const rules::Dec held = stock_in(article, goods.to); held.compare(goods.pieces) < 0)
            goods.pieces = held;
    }
    return 0;
}

Result read_lent_goods(const std::string& party, Lending lending, std::map<std::string, Lent>& lent,
    const std::optional<GoodsPlace>& only)
{
    will_read_lent_goods(party);
    const LendingMovements lending_movements(lending, only);
    std::vector<Record<DBMV::Stored>> movements;
    const Result read = read_movements(
        party, [&](const auto& movement) { return lending_movements.change(movement); }, movements);
    if (!read.ok())
        return read;
    if (lending_movements.name_lots())
        will_read_lots(movements);
    return add_up_lent(lending_movements, movements, lent);
}

std::map<std::string, Lots> lots_of_all(
    const std::map<std::string, Lent>& lent, const std::map<std::string, rules::Dec>& pieces)
{
    std::map<std::string, Lots> known;
    // The lots are known without asking just when he gives back exactly what they add up to. With
    // lots for 10 and 4 typed, nobody can tell which ones these are, and the article is left out.
    for (const auto& [article, typed] : pieces)
        if (const auto his = lent.find(article); his != lent.end() && quantity_of(his->second.lots) == typed)
            known[article] = his->second.lots;
    return known;
}

// Names the first article, in order of code, of which he holds less than this lending brought him.
// Stay is what the lending will still bring after the change; empty means that it goes altogether.
static Result find_lent_and_gone(
    RecordView<DBMV::Stored> lending, const std::map<std::string, rules::Dec>& stay, std::string& article)
{
    if (lending.blank(DBMV::party) || !is_transfer(lending[DBMV::causal]))
        return 0;
    const DepositTitles deposits = update_tbde_stuff();
    const auto is_with_him = [&](const std::string& deposit) {
        return deposits.kind_of(deposit) == rules::DepositKind::with_others;
    };
    // Just a lending that went from us to a deposit with others began a trial; one between two
    // such deposits moved goods that he had already.
    if (!is_with_him(lending[DBMV::to_deposit]) || is_with_him(lending[DBMV::from_deposit]))
        return 0;
    std::map<std::string, rules::Dec> brought;
    for (const auto& row : scan(DBRM::by_head(lending[DBMV::number])))
        brought[row[DBRM::article]] = brought[row[DBRM::article]] + row[DBRM::fiscal_quantity];
    std::erase_if(brought, [&](const auto& goods) {  // what stays whole
        const auto left = stay.find(goods.first);
        return left != stay.end() && left->second.compare(goods.second) >= 0;
    });
    if (brought.empty())
        return 0;
    std::map<std::string, Lent> lent;
    const Result read = read_lent_goods(lending[DBMV::party], Lending::on_trial, lent);
    // The whole lending is compared, not just the part taken off: of 5 pieces brought, with 3 to
    // stay and 4 still held, the article is named, as 4 is less than 5. After a failed read lent
    // may be incomplete, so the name means something only with a good Result.
    for (const auto& [code, pieces] : brought)
        if (article.empty() && lent[code].pieces.compare(pieces) < 0)
            article = code;
    return read;
}

Result question_about_former_trial(RecordView<DBMV::Stored> lending,
    const std::map<std::string, rules::Dec>& stay, const std::string& advice, std::string& question)
{
    std::string gone;
    const Result read = find_lent_and_gone(lending, stay, gone);
    if (!gone.empty())
        question = find_record(DBCF::by_code(lending[DBMV::party]))[DBCF::CFDE]
            + " non ha più in prova tutta questa merce: " + gone + " è già venduta, o è tornata. " + advice
            + " Vuoi continuare ugualmente?";
    return read;
}

std::int32_t may_delete_lending(RecordView<DBMV::Stored> lending)
{
    // Nothing stays when the lending is deleted, so each article it brought must still be there in
    // full. A failed read gives its own code, which differs from the warning.
    std::string gone;
    if (const Result read = find_lent_and_gone(lending, {}, gone); !read.ok())
        return read.code;
    return gone.empty() ? 0 : warning::trial_has_ended;
}

// Which of the two these pieces may be: the fewest that are enough.
static const Lent& likelier(const Lent& one, const Lent& other, const rules::Dec& pieces)
{
    const bool is_enough = one.pieces.compare(pieces) >= 0;
    if (is_enough != (other.pieces.compare(pieces) >= 0))
        return is_enough ? one : other;
    // Here both are enough or neither is. For 5 pieces, 8 and 6 give 6, the fewer; 3 and 4 give 4,
    // the more, which comes closest.
    return is_enough == (one.pieces.compare(other.pieces) <= 0) ? one : other;
}

Result find_lent_goods_among(const ReturnedGoods& now, std::map<std::string, Lent>& found)
{
    const rules::Causal does = MVReadCau(now.causal);
    if (now.party.empty() || does.goods_of_others || does.type == rules::MovementType::initial
        || std::ranges::none_of(now.pieces, [](const auto& article) { return article.second.sign() > 0; }))
        return 0;
    // A purchase may well be of the same article, so it is in doubt just up to the number he
    // holds: with 5 of ours there, buying 4 is found and buying 6 isn't. A return is found
    // whatever its number.
    const bool is_bought = !is_return(now.causal) && tipo_mov_mag(does) == DBMV::load;
    will_read_lent_goods(now.party);
    const LendingMovements trials(Lending::on_trial), jobs(Lending::for_work);
    std::vector<Record<DBMV::Stored>> movements;
    Result read = read_movements(
        now.party, [&](const auto& movement) { return trials.change(movement) || jobs.change(movement); },
        movements);
    if (read.ok() && trials.name_lots())  // or the jobs: both do, or neither
        will_read_lots(movements);
    // Kept apart although they come from the same movements, so that likelier can choose one
    // holding instead of a sum that he has nowhere.
    std::map<std::string, Lent> on_trial, for_work;
    if (read.ok())
        read = add_up_lent(trials, movements, on_trial);
    if (read.ok())
        read = add_up_lent(jobs, movements, for_work);
    for (const auto& [article, pieces] : now.pieces)
        if (const Lent& goods = likelier(on_trial[article], for_work[article], pieces);
            pieces.sign() > 0 && goods.pieces.sign() > 0 && (!is_bought || pieces.compare(goods.pieces) <= 0))
            found.emplace(article, goods);
    return read;
}

std::string way_back_of(const Lent& goods)
{
    return "in Magazzino > Movimenti di magazzino scegli il tipo «Tra depositi», dal " + goods.to
        + (goods.from.empty() ? "" : " al " + goods.from);
}

// One article is enough for the question: the first in order of code stands for the others.
static Result question_about_lent_goods(const ReturnedGoods& unasked, std::string& question)
{
    std::map<std::string, Lent> lent;
    const Result read = find_lent_goods_among(unasked, lent);
    if (!lent.empty())
        question = find_record(DBCF::by_code(unasked.party))[DBCF::CFDE] + " ha ancora " + lent.begin()->first
            + ", che è nostra: risulta in giacenza nel deposito " + lent.begin()->second.to
            + ". Se torna questa merce, " + way_back_of(lent.begin()->second)
            + "; altrimenti sarebbe in giacenza due volte. Vuoi continuare ugualmente?";
    return read;
}

Result question_about_returned_goods(
    const ReturnedGoods& now, RecordView<DBMV::Stored> before, std::string& question)
{
    const rules::Causal does = MVReadCau(now.causal);
    if (now.party.empty() || does.goods_of_others || does.type == rules::MovementType::initial)
        return 0;
    auto unasked = now.pieces;
    // The same party and causal mean that the paper is being changed, and articles already on it
    // with the same sign aren't asked about again, even if their number has changed. On an unload
    // the sign is turned first, as pieces above zero come in.
    if (before[DBMV::party] == now.party && before[DBMV::causal] == now.causal)
        for (const auto& row : scan(DBRM::by_head(before[DBMV::number]))) {
            const int side = before[DBMV::kind] == DBMV::unload ? -1 : 1;
            if (const auto asked = unasked.find(row[DBRM::article]);
                asked != unasked.end() && asked->second.sign() == side * row[DBRM::fiscal_quantity].sign())
                unasked.erase(asked);
        }
    if (unasked.empty())
        return 0;
    // As unasked isn't empty, now.pieces isn't either, and all_of can't be true of nothing. A
    // credit note is left out of this check.
    if (is_return(now.causal) && !now.by_credit_note
        && std::ranges::all_of(now.pieces, [](const auto& article) { return article.second.sign() < 0; })) {
        question = "Con la causale " + now.causal
            + " ciò che ha il segno meno uscirebbe di nuovo: togli il segno, o scegli la causale di una "
              "vendita. Vuoi continuare ugualmente?";
        return 0;
    }
    if (!now.were_told_apart) {
        ReturnedGoods others = now;
        others.pieces = unasked;
        if (const Result read = question_about_lent_goods(others, question); !read.ok())
            return read;
    }
    // One question at a time: doubts about lent goods come first, and those about a second paper
    // arise just for returns.
    if (!question.empty() || !is_return(now.causal))
        return 0;
    std::vector<Returned> goods;
    if (const Result read = read_returns(now, goods); !read.ok())
        return read;
    // Starts from all the pieces, not just the unasked ones, to see below whether the paper has
    // anything that hasn't come back yet.
    auto others = now.pieces;
    std::vector<std::string> found;
    for (const Returned& returned : goods) {
        if (returned.pieces.sign() <= 0 || !unasked.contains(returned.article)
            || others[returned.article].sign() <= 0 || returned.date < now.date - days_in_question)
            continue;
        // With 5 typed and 3 already back, 2 remain, and an older paper may still explain them. At
        // zero or below, further papers for the article are passed over.
        others[returned.article] = others[returned.article] - returned.pieces;
        found.push_back(returned.article + ": è " + returned.paper);
    }
    if (found.empty())
        return 0;
    // Decides the advice for a credit note. If something remains, its causal must stay for that,
    // and the goods already loaded belong in another credit note; if nothing does, changing or
    // removing the causal is enough.
    const bool has_others
        = std::ranges::any_of(others, [](const auto& article) { return article.second.sign() > 0; });
    const std::string& paid = now.causal_of_paid;
    std::string advice = "toglila da qui";
    if (now.by_credit_note && has_others)
        advice = "scrivila in un'altra nota di credito "
            + (paid.empty() ? "senza causale" : "con la causale " + paid);
    else if (now.by_credit_note)
        advice = paid.empty() ? "togli la causale " + now.causal
                              : "scrivi " + paid + " al posto della causale " + now.causal;
    question = find_record(DBCF::by_code(now.party))[DBCF::CFDE] + " ha già reso"
        + (found.size() == 1 ? " " + found.front() + ". " : ":" + first_lines(found) + "\n")
        + "Se è la stessa merce, " + advice + ", o torna in giacenza due volte. Vuoi continuare ugualmente?";
    return 0;
}

}

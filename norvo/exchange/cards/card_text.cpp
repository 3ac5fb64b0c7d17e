/*
 * Brings the cards of a text file into an archive, from a person's file or from another
 * installation. take_next() reads one card and hands it to take(), which looks for the stored card
 * that it belongs to; write() then refuses it, removes, passes it over or goes on to store(). Two
 * queues may delay a card: possible copies are held until the file has been read, and doubtful
 * ones until a person has been asked about all of them together. Lines of an exchange that can't
 * be taken yet are gathered in `waiting`. CardImport does the writing and counts it, and outcome()
 * joins its figures with those of the other members.
 */
#include "norvo/exchange/cards/card_text.h"

#include "common/arrivals.h"
#include "common/errors-accounting.h"
#include "common/errors-warehouse.h"
#include "common/errors.h"
#include "common/inventory.h"
#include "common/transfers.h"
#include "common/upkeep.h"
#include "database/archive.h"
#include "database/card_header.h"
#include "database/exchanged_cards.h"
#include "kt4/base/text.h"
#include "norvo/cards/held_card.h"
#include "norvo/exchange/cards/card_lines.h"
#include "norvo/exchange/cards/card_marks.h"
#include "norvo/exchange/cards/card_reader.h"
#include "norvo/exchange/cards/card_warnings.h"
#include "norvo/exchange/cards/card_year.h"
#include "norvo/exchange/cards/copies_in_sheet.h"
#include "norvo/exchange/cards/delivered_orders.h"
#include "norvo/exchange/cards/followed_lots.h"
#include "norvo/exchange/cards/integrations.h"
#include "norvo/exchange/cards/issued_numbers.h"
#include "norvo/exchange/cards/moved_goods.h"
#include "norvo/exchange/cards/own_cards.h"
#include "norvo/exchange/cards/read_card.h"
#include "norvo/exchange/cards/rewritten_lines.h"
#include "norvo/exchange/cards/same_card.h"
#include "norvo/exchange/cards/saved_cards.h"
#include "norvo/exchange/cards/till_receipts.h"
#include "norvo/exchange/cards/typed_entries.h"
#include "norvo/exchange/cards/typed_text.h"
#include "norvo/sales/quotes/quote.h"
#include "norvo/session/company_records.h"
#include "norvo/session/company_turns.h"
#include "norvo/session/program_options.h"
#include "norvo/session/unattended.h"
#include "records/DBAC.h"
#include "records/DBDF.h"
#include "records/DBMV.h"
#include "records/DBOF.h"
#include "records/DBOR.h"
#include "records/DBPM.h"
#include "records/DBRE.h"
#include "records/DBSN.h"

#include <algorithm>
#include <deque>
#include <optional>

namespace norvo {

// In an exchange the codes count as those of the other side, whether or not the file says so. The
// count keeps the name from standing there twice.
std::vector<std::string> names_for(const CardTextWish& wish)
{
    std::vector<std::string> names = names_in_file(wish.file);
    if (wish.from_exchange && std::ranges::count(names, codes_are_theirs) == 0)
        names.insert(names.begin(), std::string(codes_are_theirs));
    return names;
}

// The lock is local and ends with the call, so the answer holds for a moment only: somebody may
// open the card right after it. Any other failure to hold it counts as not in use.
bool is_in_use(Code archive, std::int32_t card)
{
    RecordLock lock;
    return hold_card(archive, card, lock) == refusal::card_in_use;
}

// That of its first card that has one here: one company of an archive exchanges its cards.
static int company_in_file(const FileSpec& path)
{
    // The lines are only walked through here, without types, as HeadMark reads the plain record.
    // With 3 companies a head counts if it has 0 to 2. The answer is -1 also for a file that can't
    // be read; take_next() reports that by the reader.
    const IEMType lines;
    RecordText file;
    Result read = file.open(path);
    while (read.ok() && (read = file.next(lines)).ok())
        if (const HeadMark mark = HeadMark::in(file.record());
            mark.company >= 0 && mark.company < number_of_companies())
            return mark.company;
    return -1;
}

// Where entries are exchanged alone: whoever writes the lost document again posts it again.
static bool lacks_its_document(RecordView<DBPN::Stored> entry)
{
    // Where documents are exchanged as well, or don't post to the accounts, no entry waits for
    // one.
    if (is_exchanged(DBDF::code) || !company_status()[SYST::posts_to_accounts])
        return false;
    // A type without a reason is passed over, since it would match each entry that has none.
    for (const auto& type : scan(TBTD::by_code()))
        if (!type.blank(TBTD::TDCC) && type[TBTD::TDCC] == entry[DBPN::reason])
            return true;
    return false;
}

static std::string name_before_it_was_deleted(const ReadCard& came)
{
    const Unattended nobody;
    // A copy gets the number that the card had in the file, because came.card goes on to write()
    // and must keep its own.
    Card left = came.card;
    database::set_card_number(left.bytes(), came.number);
    OpenCard card(came.archive);
    card.show_as_given(left.bytes());
    return in_words(card.logic->heading());
}

// One that was made before the exchange hasn't left.
static void leave_out_agreement(Code archive, std::span<std::byte> record, CardImport& cards)
{
    // The places come from the archive's definition, so this serves for heads and rows alike. Only
    // a code that is surely missing is cleared; if the search fails in another way it stays.
    for (const database::Reference& named : database::find_archive(archive)->references) {
        if (named.archive != DBAC::code)
            continue;
        const std::span<std::byte> place = record.subspan(named.offset, DBAC::ACCD.length);
        const std::string code = stored::text(place);
        if (!code.empty() && find_record(DBAC::by_code(code)).missing()) {
            cards.warn({{warning::agreement_not_here, 0, "Accordo quadro: " + code}});
            stored::put_text(place, {});
        }
    }
}

// Fees are numbered anew in another archive. What was remitted of them stays.
static void forget_strange_fees(Card& remittance)
{
    // The number alone proves nothing here, so the payee is compared too. If fee 12 belongs to
    // another payee than the row names, the row loses the number and keeps its other fields.
    for (int number = 1; number <= remittance.rows(); ++number) {
        RecordRef<DBRE::Stored> row(remittance.row(number));
        if (find_record(DBPM::by_number(row[DBRE::fee]))[DBPM::payee] != row[DBRE::payee])
            row.set(DBRE::fee, 0);
    }
}

namespace {

class WholeCards final : public CardText {
public:
    // The parameter has another name than the member, so that `wish` below means the copy kept
    // here. The reader holds a reference to it, which would outlive the caller's own.
    WholeCards(const archinfo& archive, const CardTextWish& wanted)
        : archive(archive)
        , wish(wanted)
        , cards(archive, wish.known_as.empty() ? wish.file : wish.known_as, wish.pass)
        , reader(archive, wish, cards)
        , copies(archive, wish, reader, integrations)
        , own_cards(archive, reader, copies, integrations)
    {
        // The file is gone through once before, because the very first card must already be
        // compared with this company.
        company = wish.from_exchange ? company_in_file(wish.file) : -1;
        cards.rights = wish.rights;
        cards.heading = reader.types.heading_of_log();
    }

    // Each call does one step, and 0 asks for another: a line with names or a line that is refused
    // is a step too. Cards that were told apart go first, then those of the file, and behind its
    // last line the copies that were held and the doubtful ones.
    Result take_next() override
    {
        if (!reader.opened.ok())
            return reader.opened;
        if (!copies.told_apart.empty()) {
            ReadCard next = std::move(copies.told_apart.front());
            copies.told_apart.pop_front();
            return take(next);
        }
        // The copies can be judged only when the whole file is known. What is told apart then
        // leaves by the queue above, on the next calls.
        if (reader.next_line < 0 && copies.tell_others_apart())
            return 0;
        if (reader.next_line < 0)
            return doubtful.empty() ? Result(reader.next_line) : take_doubtful();
        if (!wish.from_exchange && reader.types.has_row_beside_head(reader.file.record()))
            return refusal::only_for_spreadsheets;
        // A line of kind 0 may give the names of the columns, and the log then needs another
        // heading. If it gives none it gets to the next check, where 0 is no head, and is refused.
        if (reader.next_line == 0
            && reader.types.take_names(reader.file.record(), reader.file.whole_record())) {
            cards.heading = reader.types.heading_of_log();
            reader.pass_line();
            return 0;
        }
        // read_card() takes the rows that follow their head, so one that gets here has none, and
        // is refused by itself.
        if (!reader.is_head()) {
            cards.refuse(refusal::invalid_value, reader.file.whole_record());
            reader.pass_line();
            return 0;
        }
        ReadCard came(archive);
        came.line = reader.line_in_file(reader.file.number());
        reader.note_order(came);
        const HeadMark mark = HeadMark::in(reader.file.record());
        const IEMType* const type = reader.types.with(mark.columns);
        // A company that doesn't exist here is a refusal. One that exists but isn't this file's
        // comes to pass_over() further down, with a reason for which cards of an exchange wait.
        if (wish.from_exchange && mark.company >= number_of_companies())
            return pass_over(came, refusal::card_of_other_company);
        waits_for_new_version |= !type && wish.from_exchange;
        const bool is_elsewhere = wish.from_exchange && mark.company >= 0 && mark.company != company;
        if (!type || is_elsewhere)
            return pass_over(came, refusal::made_by_other_version);
        came.mark = mark.card;
        came.sum = mark.columns;
        came.sum_of_lines = mark.lines;
        came.returns = came.is_made_here = mark.returns;
        // In an exchange each card needs a mark to be known by when it comes again, and this is
        // made before read_card() leaves the head's line. In a person's file an empty mark stays
        // empty, which later tells a card that was typed there.
        came.has_new_mark = came.mark.empty() && wish.from_exchange;
        if (came.has_new_mark)
            came.mark = reader.mark_of_line();
        if (const Result read = reader.read_card(came, *type); !read.ok())
            return read;
        // A line of mere tabs, say at the end of a sheet, is no card and is dropped without a
        // word.
        if (came.is_empty && came.mark.empty())
            return 0;
        // A held card isn't lost: it comes back from the queue in `copies` at the end of the file.
        const bool may_be_copied = !wish.from_exchange && wish.does == CardTextWish::Does::store;
        return may_be_copied && copies.hold(came) ? Result(0) : take(came);
    }

    bool go_on(const std::function<bool()>& serve) override { return cards.go_on(serve); }
    Result end() override { return cards.end(); }
    // This and length() must choose alike, or work done would be compared with bytes of the file.
    std::int64_t position() const override { return reader.work() > 0 ? done : reader.file.position(); }
    std::int64_t length() const override { return reader.work() > 0 ? reader.work() : reader.file.length(); }
    Outcome outcome() const override
    {
        // Locked cards are taken off, since the file has them otherwise than they are here: 4
        // known, 5 unchanged and 2 locked give 7.
        const int known_before = known + copies.known + own_cards.known;
        Outcome outcome {cards.imported, cards.created, known_before + cards.unchanged - locked, cards.errors,
            cards.warnings, own_cards.made_by_others};
        outcome.marked = cards.marked;
        outcome.changed_here = own_cards.changed_here;
        outcome.deleted_here = own_cards.deleted_here;
        outcome.rewritten = own_cards.rewritten;
        outcome.had_left = has_cards_of_another;
        outcome.replaced = replaced;
        outcome.common_refusal = cards.common_refusal();
        // The broken line lies behind the last one that has a number: if that is 40, 41 is
        // reported.
        if (reader.next_line < 0 && reader.file.is_cut())
            outcome.damaged_line = reader.line_in_file(reader.file.number()) + 1;
        if (has_new_cards)  // the next one has begun
            outcome.last_line
                = reader.line_in_file(reader.next_line < 0 ? reader.file.number() : reader.file.number() - 1);
        if (cards.errors > 0)
            outcome.error_logs.push_back(cards.error_log());
        if (cards.warnings > 0)
            outcome.warning_logs.push_back(cards.warning_log());
        return outcome;
    }

private:
    Result pass_over(ReadCard& came, std::int32_t reason)
    {
        // This goes first: it gathers the text that is refused or waits, and moves on to the next
        // head. Without it the next call would meet the same line again.
        reader.pass_card(came);
        wait_or_refuse(came, reason);
        return 0;
    }

    // Only cards of an exchange can wait, and not those of a company that doesn't exist here.
    void wait_or_refuse(const ReadCard& came, std::int32_t reason)
    {
        if (!wish.from_exchange || reason == refusal::card_of_other_company)
            cards.refuse(reason, came.text);
        else
            wait(came);
    }

    void wait(const ReadCard& came)
    {
        // The heading goes once before the first card that waits, so that the names of the columns
        // stay with the lines.
        if (waiting.empty())
            waiting = reader.types.heading() + (reader.types.heading().empty() ? "" : "\r");
        waiting += came.text + '\r';
    }

    Result take(ReadCard& came)
    {
        // The lines are joined by a carriage return, so a card of 4 lines has 3 of them, and one
        // is added.
        if (reader.work() > 0)
            done
                += work_of_card(static_cast<int>(std::ranges::count(came.text, '\r')) + 1, came.sum_of_lines);
        const bool removes = wish.does == CardTextWish::Does::remove;
        // Above 0 the card goes on. With 0 it has been dealt with, and below 0 the search has
        // failed.
        const Result found = wish.from_exchange ? find_arrived(came, removes) : own_cards.find(came, removes);
        if (found <= 0)
            return found;
        // When cards are removed, those changed here since they left are in doubt; when they are
        // stored, those that had left and aren't refused.
        const bool is_doubtful
            = removes ? came.refused == refusal::changed_since_left : came.had_left && !came.refused;
        // Where there is nobody to ask, the card goes the usual way, on removal with its refusal.
        if (!is_doubtful || !wish.wants_after_all)
            return write(came, removes);
        doubtful.push_back(std::move(came));
        return 0;
    }

    // Whoever has deleted them by mistake wants them back, and who has changed them may want to keep them.
    Result take_doubtful()
    {
        const bool removes = wish.does == CardTextWish::Does::remove;
        // The question is put once, with the names of all cards in doubt, and the answer holds for
        // the rest of the queue. cards.store() comes before it, so that what it stores doesn't
        // wait for the person.
        if (!are_wanted) {
            std::vector<std::string> names;
            for (const ReadCard& came : doubtful)
                names.push_back(name_before_it_was_deleted(came));
            cards.store();
            are_wanted = wish.wants_after_all(names);
        }
        ReadCard came = std::move(doubtful.front());
        doubtful.pop_front();
        // The person's answer takes the place of the refusal, which write() would otherwise still
        // follow.
        came.refused = 0;
        if (*are_wanted)
            return write(came, removes);
        if (removes) {
            ++own_cards.changed_here;
            return 0;
        }
        // The card stays deleted and counts as locked. It goes through cards.take() nevertheless,
        // where leave_deleted() is called.
        ++locked;
        cards.take(came.text, [&](ImportOutcome& done) {
            done = ImportOutcome::unchanged;
            return own_cards.leave_deleted(came);
        });
        return 0;
    }

    Result write(ReadCard& came, bool removes)
    {
        std::string which;
        // Comes before anything in the card is changed, so that it waits just as it came. A
        // refused card needs no number and goes on.
        if (wish.from_exchange && !removes && !came.refused && counter_is_in_use(came)) {
            waits_for_person = true;
            wait(came);
            return 0;
        }
        // A number of 0 means that no stored card was found for it, so its fees may still be those
        // of the other archive.
        if (archive.code == DBPM::code && came.card.number() == 0)
            forget_strange_fees(came.card);
        // These steps may refuse the card themselves, for an expired lot for example, so
        // came.refused is asked again behind them.
        if (!wish.from_exchange && !came.refused && !removes) {
            look_for_columns(came);
            keep_rules_of_prices(came);
            give_back_zeros_of_party(
                archive.code, came.card.bytes(), came.own ? came.own->bytes() : ConstBytes());
            if (const Result taken = take_lots(came); !taken.ok())
                return taken;
        }
        // The order of the cases matters. A card that is the same as the stored one is passed over
        // before the year and the final movements are checked; otherwise an old file that changes
        // nothing would give refusals.
        if (came.refused) {
            if (const std::string columns = wish.from_exchange || removes ? "" : columns_to_add(came);
                !columns.empty())
                add_to_list(came.about_refusal, columns, ". ");
            cards.refuse(came.refused, came.text, came.refused_field, came.about_refusal);
        } else if (removes) {
            cards.remove(came.card.bytes(), came.text);
        } else if (came.own && holds_the_same(archive, *came.own, came.card) && came.has_what_is_beside()) {
            own_cards.note_taken(came);
            // The finished card equals the stored one though the card as read doesn't: some of
            // what the person typed had no effect, and he hears of it.
            if (archive.code == DBPN::code && !holds_the_same(archive, *came.own, *came.as_read))
                pass_over_kept_cells(came);
            else
                pass_over_known(came, came.card.number());
        } else if (is_final_movement(archive.code, came.card.bytes())
            || (came.own && is_final_movement(archive.code, came.own->bytes()))) {
            cards.refuse(refusal::movements_final, came.text);
        } else if (const std::int32_t refused
            = put_in_year(archive.code, came.card.bytes(), came.own ? came.own->bytes() : ConstBytes())) {
            // A year that hasn't begun here may come, so this is the one refusal by year for which
            // cards of an exchange wait.
            waits_for_year |= wish.from_exchange && refused == refusal::after_year_end;
            if (refused == refusal::after_year_end)
                wait_or_refuse(came, refused);
            else
                cards.refuse(refused, came.text);
        } else if (!wish.from_exchange && !came.own && !came.mark.empty()
            && is_in_carried_stock(archive.code, came.card.bytes())) {
            cards.refuse(refusal::inventory_year_closed, came.text);
        } else if (!wish.from_exchange && !came.own && has_number_of_another(came)) {
            cards.refuse(refusal::document_typed_here, came.text);
        } else if (const std::int32_t missing = came.missing_beside(&which)) {
            cards.refuse(missing, came.text, 0, "Manca: " + which);
        } else {
            return store(came);
        }
        return 0;
    }

    // Warnings that are known beforehand are given first, then the card and all that goes with it
    // are written in one call of cards.take(). What stands behind that call asks cards.reason,
    // which is 0 if the card was taken.
    Result store(ReadCard& came)
    {
        // It may note that the goods have moved elsewhere and drop the lots, so it has to come
        // before the card is written.
        if (const Result left = leave_goods_that_are_here(came); !left.ok())
            return left;
        if (!wish.from_exchange) {
            if (!came.own && !came.mark.empty())
                came.deliveries = deliveries_of(archive.code, came.card);
            cards.line = came.line;
            warn_of(came, cards);
        } else {
            leave_out_agreement(archive.code, came.card.bytes(), cards);
            for (int row = 1; row <= came.card.rows(); ++row)
                leave_out_agreement(archive.definition->rows, came.card.row(row), cards);
            if (archive.code == DBPN::code) {
                warn_of_payee_and_asset(came, cards);
                warn_of_second_opening(database::EntryHead(came.card.bytes()), cards);
            }
            if (archive.code == DBOR::code && came.has_new_mark)
                warn_of_order_before(came.card, cards);
        }
        if (archive.code == DBSN::code && is_on(program_option::receipts_move_goods))
            look_at_goods(came);
        if (came.takes_quote_number) {
            // The number is looked up behind all checks in write(), so a card that these refuse
            // asks for none.
            RecordRef<DBOF::Stored> head(came.card.bytes());
            head.set(DBOF::number, next_quote_number(head[DBOF::type]));
        }
        if (archive.code == DBPN::code && came.returns
            && lacks_its_document(RecordView<DBPN::Stored>(came.card.bytes())))
            cards.warn(warning::returned_without_document);
        // Each step runs only if the one before went well. integrate() reads the entry back by its
        // number and so needs it written; it also adds to came.warnings, which is why these are
        // given behind it.
        cards.take(came.card, came.text, [&] {
            Result written = came.write_with_it();
            if (written.ok() && archive.code == DBPN::code && !wish.from_exchange)
                written = integrate(came);
            if (written.ok() && wish.from_exchange && !came.returns)
                warn_of_counted_goods(came, cards);
            if (written.ok() && !wish.from_exchange)
                written = own_cards.note_sheet(came);
            for (const std::int32_t warning : came.warnings)
                cards.warn(warning);
            return written.ok() && !came.typed_mark.empty() ? write_anew(came, reader.types) : written;
        });
        if (!wish.from_exchange && cards.reason == 0 && came.card.number() != 0)
            own_cards.note_taken(came);
        if (wish.pass == Writing::check && cards.reason == 0 && archive.code == DBSN::code
            && !came.mark.empty())
            own_cards.note_checked(came);
        // Only a commit replaces anything; in a check the former card is still what counts.
        if (cards.reason == 0 && came.replaces.number != 0 && wish.pass == Writing::commit)
            replaced.push_back(came.replaces);
        // A mark without a stored card tells one that was made elsewhere. A numbered card without
        // any mark would be new again if the file came twice, so outcome() then reports the last
        // line that was taken.
        has_cards_of_another |= cards.reason == 0 && !came.own && !came.mark.empty();
        has_new_cards |= cards.reason == 0 && came.mark.empty() && came.typed_mark.empty() && !came.own
            && is_numbered(key_field(archive));
        return 0;
    }

    // Of a person's file. Where goods have none by now he hears of it.
    Result take_lots(ReadCard& came)
    {
        if (archive.code != DBMV::code && archive.code != DBDF::code)
            return 0;
        // A stored card goes before copied lines. If there is neither, follow_lots() gets a blank
        // card to compare with.
        const ComesFrom from = came.own ? ComesFrom::its_stored_card
            : came.copied_from != 0     ? ComesFrom::copied_lines
                                        : ComesFrom::nowhere;
        Card original(archive);
        if (const Result read = came.copied_from == 0 ? Result(0) : DBXReadFiles(original, came.copied_from);
            !read.ok())
            return read;
        FollowedLots followed
            = follow_lots(archive.code, from, came.own ? *came.own : original, came.card, came.lots);
        if (!came.refused && !followed.expired.empty())
            came.refuse(refusal::lot_expired, 0, "Lotto: " + followed.expired);
        // From here on the lots that were worked out count, no longer those read from the file.
        came.lots = std::move(followed.rows);
        came.follows_lots = followed.are_in_use && came.own;
        for (const std::string& row : followed.uncovered)
            came.told_of_cells.emplace_back(refusal::row_without_lots, row);
        if (followed.are_copied)
            came.told_of_cells.emplace_back(warning::lots_as_copied, "");
        return 0;
    }

    Result integrate(ReadCard& came)
    {
        // The entry is read back as it was stored, while came.own still has it as it was before.
        // For a new card the former state is an empty entry.
        JournalEntry saved;
        const Result read = read_entry(came.card.number(), saved);
        return read.ok()
            ? integrations.follow(came.own ? entry_in(*came.own) : JournalEntry(), saved, came.warnings)
            : read;
    }

    // What a person has written there follows from the rest of the entry, or has stayed behind.
    void pass_over_kept_cells(ReadCard& came)
    {
        warn_of_entry(came, cards);
        // Adds one at most, however many cells were kept. cards.take() stores nothing of the card
        // here, but note_sheet() is called within it.
        locked += !came.of_card.empty();
        cards.take(came.text, [&](ImportOutcome& done) {
            done = ImportOutcome::unchanged;
            return own_cards.note_sheet(came);
        });
    }

    // Its movement may have come by itself, or have stayed when the document was deleted.
    Result leave_goods_that_are_here(ReadCard& came) const
    {
        if (archive.code != DBDF::code || came.own)
            return 0;
        RecordRef<DBDF::Stored> head(came.card.bytes());
        // The mark is tried first, and for a person's file also the document itself. Above 0 the
        // result is the movement's number, and below 0 it is a failure that the caller must see.
        Result moved = came.mark.empty() ? Result(0) : movement_without(came.mark);
        if (moved == 0 && !wish.from_exchange)
            moved = movement_left_behind(head);
        if (moved > 0) {
            // Must come before the next line, which sets the flag that is asked here. With the
            // flag the document doesn't move the goods a second time, and so its lots go as well.
            came.left_behind = wish.from_exchange || head[DBDF::moved_elsewhere] ? 0 : moved.code;
            head.set(DBDF::moved_elsewhere);
            came.lots.clear();
        }
        return moved;
    }

    void look_at_goods(ReadCard& came)
    {
        came.receipt = coming_receipt(came, came.own ? came.card.number() : 0);
        const TillGoods goods = goods_to_move(came.card, came.receipt);
        // A new receipt moves its goods. One that is stored does so only if some are still to
        // leave or if none have moved so far.
        came.moves_goods = !came.own || goods.leave || !goods.have_moved;
        warn_of_goods(came, goods);
        if (!wish.from_exchange && goods.have_moved && !goods.leave)
            cards.warn(warning::receipt_has_moved_goods);
    }

    // `here`: the number of the stored one.
    ComingReceipt coming_receipt(const ReadCard& came, std::int32_t here) const
    {
        // The stored receipt's own mark counts, as another may have come: receipt_like() finds a
        // receipt that was taken in by hand under a different one.
        return {.mark = here != 0 ? mark_of_stored_receipt(here) : came.mark,
            .is_new = here == 0,
            .by_hand = !wish.from_exchange};
    }

    // With its receipts the other installation sends what they have moved.
    bool may_move_later(const ReadCard& came) const
    {
        const bool is_made_here = came.own ? has_arrived(archive.code, came.own->number()) == 0
                                           : came.is_made_here && !came.returns;
        // All of this has to hold, since a movement can follow later only if movements and
        // receipts both travel and the receipt wasn't made here.
        return !is_made_here && is_kept_where_made(came.receipt.mark) && is_exchanged(DBMV::code)
            && is_exchanged(DBSN::code);
    }

    void warn_of_goods(const ReadCard& came, const TillGoods& goods)
    {
        if (!goods.unknown.empty())
            cards.warn(warning::receipt_articles_unknown, "Codici: " + goods.unknown);
        if (goods.are_of_final_day)
            cards.warn(
                may_move_later(came) ? warning::receipt_may_move_later : warning::receipt_moves_nothing);
    }

    // Of a receipt that is here some goods may have stayed in the stock: their articles were unknown when it
    // came, or receipts moved none.
    void pass_over_known(ReadCard& came, std::int32_t here)
    {
        // Stays blank if receipts move nothing or the year doesn't admit the card; then there is
        // no news of goods, and a card without other remarks is merely counted.
        TillGoods goods;
        if (archive.code == DBSN::code && is_on(program_option::receipts_move_goods)
            && put_in_year(archive.code, came.card.bytes()) == 0) {
            came.receipt = coming_receipt(came, here);
            goods = goods_to_move(came.card, came.receipt);
        }
        const bool has_news = !goods.unknown.empty() || goods.are_of_final_day || !came.told_of_cells.empty();
        // In an exchange remarks alone don't matter for a card that is here, only goods that are
        // still to leave. An unknown article gives a warning for a person's file, whereas from an
        // exchange the receipt just adds one to `known`.
        if (!goods.leave && (!has_news || wish.from_exchange)) {
            ++known;
            return;
        }
        warn_of_goods(came, goods);
        warn_of_cells(came, cards);
        locked += !came.told_of_cells.empty();
        cards.take(came.text, [&](ImportOutcome& done) {
            done = goods.leave ? ImportOutcome::changed : ImportOutcome::unchanged;
            // A check reports the same change as a commit but leaves the stock as it is.
            return goods.leave && wish.pass == Writing::commit ? let_goods_leave(here, came.receipt)
                                                               : Result(0);
        });
    }

    // The numbers of another branch are its own: only the same party's is the same card there.
    bool has_number_of_another(ReadCard& came) const
    {
        return reader.types.has_codes_of_others()
            ? is_typed_here(archive.code, came.card.bytes())
            : other_with_number(archive.code, came.card.bytes(), 0) != 0;
    }

    // Somebody is numbering a document of its series.
    bool counter_is_in_use(ReadCard& came) const
    {
        // With 0 no counter stands behind the number, and nobody can have it open.
        const std::int32_t counter = counter_behind(number_given(archive.code, came.card.bytes()));
        return counter != 0 && is_in_use(TBTD::code, counter);
    }

    // Above 0: the card is to be taken, over the stored one whose number it has by then.
    Result find_arrived(ReadCard& came, bool removes)
    {
        if (came.mark.empty())
            return 1;
        // A card with a new mark may be here under another, and a movement may have come with its
        // document, so both are looked for in more than one way. For the rest the mark decides.
        const Result here = came.has_new_mark ? card_or_receipt(came)
            : archive.code == DBMV::code      ? find_movement(came)
                                              : card_with_mark(archive.code, came.mark);
        // The meaning of 0 changes here: from the search it says that the card isn't here, which
        // becomes 1, to be taken. From takes_place_of() it says that the stored one stays.
        if (here <= 0)
            return here.ok() ? Result(1) : here;
        const Result is_to_take = removes ? Result(1) : takes_place_of(here, came);
        // pass_over_known() does its own counting, so the card must not be added to `known` here
        // as well.
        if (is_to_take == 0 && came.has_new_mark)
            pass_over_known(came, here);
        else
            known += is_to_take == 0;
        if (is_to_take <= 0)
            return is_to_take;
        // Asked only when the stored card is to be replaced, so one that changes nothing doesn't
        // wait for a person to close it.
        if (is_in_use(archive.code, here)) {
            waits_for_person = true;
            wait(came);
            return 0;
        }
        database::set_card_number(came.card.bytes(), here);
        return 1;
    }

    // A person may have taken in the same receipt by hand.
    Result card_or_receipt(ReadCard& came) const
    {
        const Result here = card_with_mark(archive.code, came.mark);
        return here == 0 ? receipt_like(archive.code, came.card) : here;
    }

    // Both sides may have had the same draft: who makes it final makes it so for both.
    Result takes_place_of(std::int32_t stored, ReadCard& came) const
    {
        // A stored card that was made elsewhere stays. One that was made here gives way only if it
        // is a draft and the card that came is final; between two drafts or two final ones the
        // stored one stays.
        const Result arrived = has_arrived(archive.code, stored);
        if (!arrived.ok() || arrived > 0)
            return arrived.ok() ? Result(0) : arrived;
        Card own(archive);
        const Result read = DBXReadFiles(own, stored);
        if (read == database::code::key_not_found)
            return 0;  // it was deleted here
        return read.ok()
            ? Result(!is_final(archive.code, own.bytes()) && is_final(archive.code, came.card.bytes()))
            : read;
    }

    static Result find_movement(ReadCard& came)
    {
        // The goods are compared only if the first search finds nothing. A failure isn't 0, so it
        // is returned and not taken for a missing movement.
        const Result here = find_moved_goods(RecordView<DBMV::Stored>(came.card.bytes()), came.mark);
        return here == 0 ? movement_with_goods_of(came.card, came.mark) : here;
    }

    // The order of these members counts, as they are built from top to bottom: the reader refers
    // to `wish` and `cards`, and the last two helpers to the reader and to `integrations`.
    const archinfo& archive;
    const CardTextWish wish;
    CardImport cards;
    CardReader reader;
    Integrations integrations;
    CopiesInSheet copies;
    OwnCards own_cards;
    std::vector<FormerCard> replaced;
    std::deque<ReadCard> doubtful;  // deleted or changed here, since their lines had left
    // Empty until the question has been put. A plain bool couldn't tell a no from a question that
    // is still to come.
    std::optional<bool> are_wanted;
    int done = 0;  // of the reader's work
    int known = 0;
    int locked = 0;                     // as they are, though the file has them otherwise
    bool has_cards_of_another = false;  // installation
    bool has_new_cards = false;         // that nothing tells when they come again
};

}

// The wish is copied, but the archive is kept by reference and must outlive the result. A file
// that can't be opened isn't reported here but by the first take_next().
std::unique_ptr<CardText> import_from_file(const archinfo& archive, const CardTextWish& wish)
{
    return std::make_unique<WholeCards>(archive, wish);
}

}

/*
 * Brings a text list into an archive: its lines become new or changed cards, remove cards, or are
 * only checked. do_import() judges the list by its first bytes and first line and sends it on as a
 * list of changes, an archive with rows, or plain cards. An Import then learns the titles and
 * whose figures they are, and takes line after line: ListLine fills a record, which is refused,
 * passed over, or handed to CardImport, which calls back into join() while it writes. Questions
 * about several cards wait until the lines are read, and for them the lines concerned are kept as
 * copies. Only then come the closing, the memories of the list and the outcome.
 */
#include "norvo/upkeep/archive_import.h"
#include "norvo/exchange/plain_text.h"

#include "common/arrivals.h"
#include "common/corrections.h"
#include "common/errors.h"
#include "common/spreadsheets.h"
#include "common/upgrades.h"
#include "common/upkeep.h"
#include "database/archive.h"
#include "database/network/traffic.h"
#include "kt4/base/text.h"
#include "kt4/base/windows_text.h"
#include "norvo/accounting/bills_at_bank.h"
#include "norvo/accounting/chart.h"
#include "norvo/accounting/unlikely_dates.h"
#include "norvo/cards/list_view.h"
#include "norvo/cards/lost_digits.h"
#include "norvo/exchange/cards/known_cards.h"
#include "norvo/exchange/cards/typed_text.h"
#include "norvo/exchange/schedule.h"
#include "norvo/prints/job.h"
#include "norvo/prints/selection.h"
#include "norvo/session/alerts.h"
#include "norvo/session/company_records.h"
#include "norvo/session/records.h"
#include "norvo/trade/nations.h"
#include "norvo/trade/year_question.h"
#include "norvo/upkeep/amounts.h"
#include "norvo/upkeep/arrived_stock.h"
#include "norvo/upkeep/bill_text.h"
#include "norvo/upkeep/corrected_lines.h"
#include "norvo/upkeep/counted_stock_text.h"
#include "norvo/upkeep/earlier_lists.h"
#include "norvo/upkeep/figures_anew.h"
#include "norvo/upkeep/given_fields.h"
#include "norvo/upkeep/import_outcome.h"
#include "norvo/upkeep/list_file.h"
#include "norvo/upkeep/list_line.h"
#include "norvo/upkeep/list_memory.h"
#include "norvo/upkeep/listed_archive.h"
#include "norvo/upkeep/listed_discounts.h"
#include "norvo/upkeep/open_item_text.h"
#include "norvo/upkeep/opening_stock_text.h"
#include "norvo/upkeep/price_text.h"
#include "norvo/upkeep/replaced_cards.h"
#include "norvo/upkeep/sheet_import.h"
#include "norvo/upkeep/tabulated_copy.h"
#include "norvo/warehouse/former_prices.h"
#include "records/DBCF.h"
#include "records/DBCS.h"
#include "records/DBEF.h"
#include "records/DBMG.h"
#include "records/DBMV.h"
#include "records/DBPA.h"
#include "records/DBRM.h"
#include "records/DBRP.h"
#include "rules/exact_price.h"

#include <algorithm>
#include <array>
#include <filesystem>
#include <fstream>
#include <optional>
#include <set>

namespace norvo {

namespace {

// One object serves one run() over one list. It only refers to the wish and the path, so both must
// outlive it. The record in line is overwritten by each read; what has to be taken again after a
// question is copied into a ListedCard.
class Import {
public:
    // The callback given to cards captures this object, so an Import can't be copied or moved
    // while cards may still call it.
    Import(const TextImport& wish, const FileSpec& path)
        : wish(wish)
        , path(path)
        , cards(*wish.archive, path, wish.pass)
        , list(wish, path)
        , line(wish, list, cards)
    {
        cards.rights = get_permission(wish.archive->code, right::any);
        cards.restores_cards = wish.by == ImportedBy::person;
        cards.is_foreign_number = is_foreign_vat_number;
        cards.join = [this](std::span<std::byte> of, std::span<const Field> given, ConstBytes card,
                         Code& at) { return join(of, given, card, at); };
    }

    // The order matters: first what is asked about the list as a whole, then the lines, then the
    // stock gathered from them, then the questions about single cards, and last the closing and
    // the memories, which must know how all that ended.
    Result run()
    {
        if (const Result opened = file.open(path); !opened.ok())
            return opened;
        if (const Result known = list.has_cards() ? cards.leave_new_cards() : Result(0); !known.ok())
            return known;
        // Asked before a bill is stored, since afterwards the archive would no longer be empty.
        // With it the open figures are added up once at the end, for the whole list.
        const bool has_first_bills = wish.archive->code == DBEF::code && get_num_in_file(DBEF::code) == 0;
        const database::AnswerWatch answers;
        Result read = list.read_names();
        // Only these three end the run here. Another failure stays in read: the loop below then
        // takes no line, and the return at the end passes it on.
        if (read == database::code::cancelled || read == refusal::separator_unknown
            || read == refusal::price_list_missing)
            return read;
        if (wish.does == TextImport::Does::store && wish.by == ImportedBy::person
            && !goes_on_without(list.unknown))
            return database::code::cancelled;
        const auto length = static_cast<std::int32_t>(file.length());
        // In an optional, so that the job can be closed before the replaced lines are settled and
        // the outcome is told, while run() still goes on.
        std::optional<Job> job(std::in_place, id("IMPO"), work_in_words(wish), length);
        if (!*job || !learns_of_list(*job))
            return database::code::cancelled;
        if (const Result missed = answers.result(); !missed.ok())
            return missed;  // what can't be read would come in once more
        cards.heading = list.heading;
        cards.in_logs = [this](std::string_view text) { return list.for_spreadsheets(text); };
        cards.has_all_figures = list.has_all_figures;
        if (!learns_whose_figures())
            return database::code::cancelled;
        // Must follow learns_whose_figures(), whose answer sets cards.leaves_figures. join() reads
        // this to give a new article its stock at once.
        brings_stock = wish.archive->code == DBMG::code && wish.does == TextImport::Does::store
            && wish.pass == Writing::commit && list.has_figures_of_company && cards.takes_figures();
        if (brings_stock) {
            cards.set_by_join = marks_of_opened_deposits();
            if (const Result noted = note_stock_arrives(); !noted.ok())
                return noted;
        }
        // Storing stock counts as two thirds of the reading. With a file of 3000 bytes the bar
        // goes to 5000: reading fills it to 3000, and when 50 of 100 are stored it stands at 3000
        // + 2000 * 50 / 100 = 4000.
        const std::int32_t to_store = list.has_stock() ? length * 2 / 3 : 0;  // which takes its time
        job->phase("", length + to_store);
        // A refused line doesn't end the loop, as take_next() answers 0 for it. It ends with the
        // file, a failure to read, a stop, or when the person gives the list up over a question.
        while (read.ok() && !gave_up && cards.go_on([&] { return shows_progress(*job, file.position()); }))
            read = take_next();
        if (!job->stopped() && !agrees_to_values())
            return database::code::cancelled;
        // What is refused up to here concerns single lines. is_whole compares with this number, so
        // such lines don't keep the replaced ones from being settled, while an error in the steps
        // that follow does.
        const int errors_in_lines = cards.errors;
        stock.store(cards, wish.pass, [&](std::size_t done, std::size_t all) {
            return shows_progress(
                *job, length + to_store * static_cast<std::int64_t>(done) / static_cast<std::int64_t>(all));
        });
        counted.store(cards, [&] { return !job->stopped(); });
        // Only at the real end of the file is a document with lines still to come known to be
        // incomplete. After a stop they may just be unread.
        if (read == file_error::end_of_file)
            documents.refuse_begun(cards);
        const bool was_stopped = gave_up || job->stopped();
        // Called after a stop as well: it then asks nothing and counts the cards it had put aside
        // as changed here.
        settle_changed(was_stopped);
        if (!was_stopped)
            ask_about_kept();
        if (!was_stopped)
            ask_about_deleted();
        else if (!deleted.empty())
            leave_deleted_for_next_time();
        // Comes after the questions, because their answers take or remove cards once more.
        Result ended = cards.end();
        if (has_first_bills && list.is_exported && cards.imported > 0 && wish.pass == Writing::commit)
            ended = ended.ok() ? add_up_open_figures(DBEF::code) : ended;
        // Neither a check nor a failed closing may be remembered, or the next list would be
        // compared with cards that were never stored.
        if (memory && ended.ok() && wish.pass == Writing::commit)
            ignore(memory->keep_taken(), "what has come then counts as changed there, too");
        if (earlier && ended.ok() && wish.pass == Writing::commit)
            ignore(earlier->keep(), "the next list is read as it is, then");
        job.reset();
        const bool is_whole = !was_stopped && ended.ok() && cards.errors == errors_in_lines;
        const ReplacedCards replaced = corrected && is_whole ? settle_replaced_lines() : ReplacedCards();
        // Kept only after settle_replaced_lines() has gone through what it replaced. It needs no
        // test for a check, since remember_list() makes it for lists that are stored and for no
        // others.
        if (corrected)
            ignore(
                corrected->keep(), "a correction in this list brings another card without a question, then");
        tell(was_stopped, ended, replaced);
        // A list read to its end answers what the closing gave. Otherwise the code that ended the
        // reading goes back, with positive ones flattened: min(5, 0) is 0, min(-3, 0) stays -3.
        // After a mere stop read is still 0, so the caller gets no failure, and the stop shows in
        // the outcome alone.
        return !ended.ok() || read == file_error::end_of_file ? ended : Result(std::min(read.code, 0));
    }

private:
    // After a failure the rest of the list wasn't read, and the last stock was taken back.
    void tell(bool was_stopped, Result ended, const ReplacedCards& replaced)
    {
        const int changed_here = this->changed_here();
        const int deleted_here = memory ? memory->deleted_here : 0;
        // Lines passed over are counted as unchanged, whatever the reason, and those with a
        // counter of their own are taken out here. Of 40 unchanged with 10 stock lines, 3 paid
        // items, 2 changed and 1 deleted here, 24 are known. A new counter for lines passed over
        // has to be subtracted here, too.
        const int known = cards.unchanged - stock_lines - paid_items - changed_here - deleted_here;
        tell_outcome({.imported = cards.imported,
                         .created = cards.created,
                         .known = known,
                         .errors = cards.errors,
                         .warnings = cards.warnings,
                         .error_logs = {cards.error_log()},
                         .warning_logs = {cards.warning_log()},
                         .marked = cards.marked,
                         .changed_here = changed_here,
                         .deleted_here = deleted_here,
                         .rewritten = cards.rewritten,
                         .common_refusal = cards.common_refusal()},
            {.archive = wish.archive->code,
                .does = wish.does,
                .only_checked = wish.pass == Writing::check,
                .was_stopped = was_stopped || !ended.ok(),
                .last_line = list.is_known_again() ? 0 : last_line,
                .is_cut = file.is_cut(),
                .file = path,
                .by = wish.by,
                .opened_articles = ended.ok() ? stock.articles() : 0,
                .counted_articles = ended.ok() ? counted.articles() : 0,
                .paid_items = paid_items,
                .restored = cards.restored,
                .left_behind = former_prices.left_behind(),
                .missing = missing,
                .long_names = long_names,
                .replaced = replaced});
    }

    int changed_here() const
    {
        // The first memory that exists answers, and the counts aren't added up. memory and earlier
        // exclude each other, as remember_list() makes the second only after dropping the first.
        return memory   ? memory->changed_here
            : earlier   ? earlier->changed_here
            : corrected ? corrected->changed_here
                        : 0;
    }

    // Serves as a condition in the loops of run(): besides moving the bar it answers whether the
    // person lets the job go on.
    bool shows_progress(const Job& job, std::int64_t position) const
    {
        SetElabCode(formatted("OK/ERR: %d/%d", cards.imported, cards.errors));
        AdjustElabWindow(static_cast<std::int32_t>(position));
        return !job.stopped();
    }

    // Before anything is taken. False: the person doesn't want it any more.
    bool learns_of_list(Job& job)
    {
        job.phase(MGetString(text_id::TXLE), static_cast<std::int32_t>(file.length()));
        list.goes_on = [&job](std::int64_t position) {
            AdjustElabWindow(static_cast<std::int32_t>(position));
            return !job.stopped();
        };
        const bool is_wanted = list.learn();
        if (is_wanted && !job.stopped())
            remember_list();
        // The callback refers to the job of run(), which is closed long before list goes, so it
        // doesn't stay.
        list.goes_on = {};
        return is_wanted;
    }

    // Stock and balances can't follow once the cards are stored. False: the person leaves the list.
    bool learns_whose_figures()
    {
        if (memory || wish.by != ImportedBy::person || wish.does != TextImport::Does::store
            || wish.pass != Writing::commit || !list.has_figures_of_company || !cards.takes_figures())
            return true;
        // An answer other than these two takes the cards together with their figures.
        constexpr std::int32_t cancel = 1, only_cards = 2;
        const std::int32_t answer = GenericAlert(MGetString(text_id::TXAZ), 1, id("sagi"));
        cards.leaves_figures = answer == only_cards;
        return answer != cancel;
    }

    // It may have left from here.
    void remember_list()
    {
        const Code archive = wish.archive->code;
        if (wish.by == ImportedBy::person && wish.does == TextImport::Does::store
            && wish.pass == Writing::commit
            && ((list.has_stock() && wish.counted_on == 0) || archive == DBPA::code || archive == DBEF::code))
            corrected.emplace(*wish.archive, path);
        // No comparison with earlier lists is made for a program's list, for stock, for archives
        // with rows, or where the lines can't be told apart. A memory of corrections may have been
        // set up above even so.
        if (wish.by != ImportedBy::person || list.has_stock() || has_lines_of_rows(*wish.archive)
            || !KeptLines::tell_cards_apart(*wish.archive))
            return;
        // Only the memory itself can tell whether this list had left from here, so it is made
        // first and asked then. If it hadn't, the memory goes and the earlier lists take its
        // place, for storing alone and not for bills.
        memory.emplace(*wish.archive, path, list);
        if (!memory->has_left()) {
            memory.reset();
            if (wish.does == TextImport::Does::store && wish.archive->code != DBEF::code) {
                earlier.emplace(*wish.archive);
                line.was_listed = [this](const Field& field, ConstBytes card) {
                    return earlier->have_brought(field, card);
                };
            }
            return;
        }
        line.as_it_left = [this](ConstBytes of) { return memory->as_it_left(of); };
        // Asked before a card is removed. A check gets the refusal as it is. Otherwise the name is
        // noted and a positive answer given, which means neither removed nor wrong: remove() sees
        // that the names have grown and puts the line aside for settle_changed().
        cards.may_remove = [this](ConstBytes of, ConstBytes card, Code& at) {
            constexpr std::int32_t passed_over = 1;  // until the question at the end
            const Result stays = memory->may_remove(of, card, at);
            if (stays.ok() || wish.pass == Writing::check)
                return stays;
            changed_names.push_back(name_of(of) + value_in_words(at, card));
            return Result(passed_over);
        };
    }

    Result join(std::span<std::byte> of, std::span<const Field> given, ConstBytes card, Code& at)
    {
        // Here of is what will be written and card what stands in the archive, empty for a new
        // one. The prices are put back first, so that the memories after it see the record with
        // them.
        leave_prices(of, card);
        const Result joined = memory ? memory->join(of, given, card, at) : Result(0);
        if (earlier)
            earlier->join(of, given, card);
        // A bill whose amount can't be changed is only warned about: joined stays 0, and the rest
        // of the line is still taken.
        if (joined == 0 && wish.archive->code == DBEF::code && !card.empty()
            && !take_amount(RecordRef<DBEF::Stored>(of), RecordView<DBEF::Stored>(card), given))
            cards.warn(warning::field_is_locked, DBEF::amount.id);
        if (joined == 0 && wish.archive->code == DBPA::code)
            warn_of_dates<DBPA::Stored>(of, given, card);
        if (joined == 0 && wish.archive->code == DBEF::code)
            warn_of_dates<DBEF::Stored>(of, given, card);
        // A new line was copied from another, whose orders it doesn't have.
        if (memory && wish.archive->code == DBMG::code && card.empty())
            RecordRef<DBMG::Stored>(of).set(DBMG::committed, 0).set(DBMG::on_order, 0);
        if (brings_stock && card.empty())
            begin_with_its_stock(RecordRef<DBMG::Stored>(of), company_status());
        return joined;
    }

    // At the desk the person would be asked.
    template <class Of> void warn_of_dates(ConstBytes line, std::span<const Field> given, ConstBytes card)
    {
        // The given fields are laid over a copy of the card, so a date that the list doesn't have
        // is judged with the value the card has already. A new card starts from a blank record.
        const Record<Of> before = card.empty() ? Record<Of>() : Record<Of>(card);
        Record<Of> after = before;
        for (const Field& field : given)
            field.copy(line, after.bytes());
        if (const UnlikelyDate date = unlikely_date(after, before); date.warning)
            cards.warn(date.warning, date.field);
    }

    const Field& first_instalment() const
    {
        // Found by its place in the record: where the first document begins, plus the place of the
        // instalment within a document. With a document at 100 and the instalment at 12 that is
        // the field at 112.
        return *list.field_at(DBEF::document.front().offset + DBEF::Document::instalment.offset);
    }

    // Who changes the bill's amount means this, which his list may lack.
    void complete_instalment()
    {
        const auto known = find_record(DBEF::by_number(RecordView<DBEF::Stored>(line.record)[DBEF::number]));
        const Field& instalment = first_instalment();
        if (!known || line.has(instalment))
            return;
        // If the list had left from here, the instalment as it was then is used, else the one on
        // the bill now. It is added to the line's fields as if the list had the column.
        const std::vector<std::byte> left = line.as_it_left(line.record);
        instalment.copy(left.empty() ? known.bytes() : ConstBytes(left), line.record);
        line.add(instalment);
    }

    // A line with what take_over() and remove() need to go through it once more after a question,
    // when line and file have long moved on.
    struct ListedCard {
        std::vector<std::byte> record;
        std::vector<Field> given;
        std::vector<Field> empty;  // of them
        std::string text;
        int line = 0;
        std::vector<Field> empty_prices = {};  // of `empty`: they stay, unless the person wants them off
        // What take_over() made of it the first time. ask_about_kept() needs it to lower the right
        // counter before the line is taken again.
        ImportOutcome done = ImportOutcome::unchanged;
        // What stands on the card, and would go if the person wants that:
        bool has_price = false;      // where the list has none
        bool has_corrected = false;  // what was corrected here
        int changed_here = 0;        // as which it counts, then
    };

    // Takes one line, as a card or as a price, and puts it aside if a question about it is still
    // to come. It may run twice for the same line, so it works out the empty prices anew and
    // starts with has_price unset.
    ImportOutcome take_over(ListedCard listed)
    {
        const int warnings = cards.warnings;
        const int changed_before = changed_here();
        // Must be filled before cards.take(), because leave_prices() and takes_back read at_hand
        // from inside that call. The card is moved away below when it is put aside, and the next
        // call fills at_hand again.
        ListedCard& card = at_hand = std::move(listed);
        card.has_price = false;
        card.empty_prices = empty_prices_of(card);
        std::vector<Field> given = card.given;
        // Until the person has agreed, an empty price isn't among the fields that are written.
        // leave_prices() then notes whether the card really had one to lose.
        if (!takes_prices_off)
            std::erase_if(given, [&](const Field& field) { return is_among(card.empty_prices, field); });
        const bool may_change_price = wish.pass == Writing::commit && wish.archive->code == DBMG::code
            && wish.by == ImportedBy::person;
        const std::string code
            = may_change_price ? std::string(RecordView<DBMG::Stored>(card.record)[DBMG::MGCD]) : "";
        // Stays blank for a new article, a line without a code, a check or a program's list, and
        // then no former price is noted below.
        Record<DBMG::Stored> before;
        if (!code.empty())
            before = find_record(DBMG::by_code(code));
        cards.line = card.line;
        const ImportOutcome done = list.has_cards() ? cards.take(card.record, given, card.text, card.empty)
                                                    : cards.take(card.text, [&](ImportOutcome& written) {
                                                          return write_price(card, given, written);
                                                      });
        if (done == ImportOutcome::changed && !before.blank(DBMG::MGCD))
            former_prices.add(before, find_record(DBMG::by_code(code)));
        // Prices of a list and cards that stayed as they were are noted with 0, the others with
        // the number of the card.
        if (earlier && cards.reason == 0)
            earlier->note_taken(list.has_cards() && done != ImportOutcome::unchanged ? cards.taken : 0);
        if (cards.reason != 0)
            return done;
        // The card was deleted here after the list had left. The whole line is kept, as the person
        // may want it back. It is already in both deleted_here and unchanged, which
        // count_without_deleted() puts right.
        if (memory && memory->is_deleted()) {
            deleted.push_back(std::move(card));
            return done;
        }
        if (memory)
            memory->note_taken(done == ImportOutcome::imported ? cards.taken : 0, cards.warnings > warnings);
        card.done = done;
        card.has_corrected = memory ? memory->has_corrected() : earlier && earlier->has_corrected;
        // What this one card added to the count: 4 before and 5 after make 1. ask_about_kept()
        // subtracts it again if the card is taken a second time.
        card.changed_here = changed_here() - changed_before;
        if (card.has_price || card.has_corrected)
            kept.push_back(std::move(card));
        return done;
    }

    // A list may say only those that change.
    std::vector<Field> empty_prices_of(const ListedCard& card) const
    {
        std::vector<Field> prices;
        // With nothing returned, the empty cells stay among the fields given in take_over(), so an
        // empty price from a program's list counts as a value like any other.
        if (card.empty.empty() || wish.by != ImportedBy::person || wish.pass == Writing::check
            || (wish.archive->code != DBMG::code && wish.archive->code != DBLP::code))
            return prices;
        const auto local = database::find_archive(wish.archive->code)->local;  // costs: no list changes them
        const std::vector<std::byte> left = line.as_it_left(card.record);
        // Costs that no list changes are left out, and so is a price that was blank already when
        // the list left: its empty cell says nothing new. For a list that hadn't left from here,
        // left is empty and that last test doesn't apply.
        std::ranges::copy_if(card.empty, std::back_inserter(prices), [&](const Field& field) {
            const bool was_empty = !left.empty() && stored::is_blank(field, left);
            return is_price(field) && !is_among(local, field) && !was_empty;
        });
        return prices;
    }

    void leave_prices(std::span<std::byte> of, ConstBytes card)
    {
        // Runs inside join(), when at_hand is the card being written. Only a real difference is
        // put back and noted: with 12,00 on the card and nothing in the list has_price is set,
        // with nothing in both the person isn't asked.
        if (takes_prices_off || card.empty())
            return;
        for (const Field& price : at_hand.empty_prices)
            if (!holds_the_same(price, price.in(card), price.in(ConstBytes(of)))) {
                price.copy(card, of);
                at_hand.has_price = true;
            }
    }

    // The desk may have changed them by mistake, and who empties a cell may mean that.
    void ask_about_kept()
    {
        if (kept.empty() || wish.pass == Writing::check)
            return;
        cards.store();
        // A card may have both marks and then stands in both questions.
        const auto names = [this](bool ListedCard::*has) {
            std::vector<std::string> codes;
            for (const ListedCard& card : kept)
                if (card.*has)
                    codes.push_back(name_of(card.record));
            return codes;
        };
        takes_prices_off = wants_prices_off(names(&ListedCard::has_price));
        const bool takes_back = wants_listed_back(names(&ListedCard::has_corrected));
        // A price that has been typed since the list took it off goes again.
        (memory ? memory->takes_back : earlier->takes_back) = [this, takes_back](const Field& field) {
            // at_hand is looked up when the callback runs, so it is the card that is then being
            // taken again and not the one of this moment.
            return takes_back || (takes_prices_off && is_among(at_hand.empty_prices, field));
        };
        // kept is emptied first, because take_over() may add to it while the loop runs. What it
        // adds isn't asked about again.
        for (ListedCard& card : std::exchange(kept, {})) {
            if (!(card.has_price && takes_prices_off) && !(card.has_corrected && takes_back))
                continue;
            if (!cards.go_on())
                return;
            // The first time is taken out of the counts, since take_over() counts the card anew. A
            // card that was imported and counted once as changed here brings imported from 10 to 9
            // and changed_here from 3 to 2.
            --(card.done == ImportOutcome::unchanged ? cards.unchanged : cards.imported);
            (memory ? memory->changed_here : earlier->changed_here) -= card.changed_here;
            take_over(std::move(card));
        }
    }

    // Somebody has worked on them here since they left, or they are other cards by now.
    void settle_changed(bool was_stopped)
    {
        if (changed.empty())
            return;
        cards.store();
        const int count = static_cast<int>(changed.size());
        if (was_stopped || !wants_changed_deleted(changed_names)) {
            // memory exists whenever changed holds a card, as only the callback that is set up
            // along with it makes remove() put one aside.
            memory->changed_here += count;
            return;
        }
        // Their first attempt was counted as unchanged, and remove() counts them again.
        cards.unchanged -= count;
        // Without the callback nothing is held back a second time. Otherwise remove() would put
        // the card aside again and add to changed while this loop goes through it.
        cards.may_remove = {};
        for (const ListedCard& card : changed)
            if (cards.go_on())
                remove(card);
    }

    void remove(const ListedCard& card)
    {
        // may_remove adds a name only for a card that it holds back, so if there are more names
        // afterwards, this line has to wait for settle_changed().
        const std::size_t changed_before = changed_names.size();
        cards.line = card.line;
        if (list.has_cards())
            cards.remove(card.record, card.text);
        else
            cards.take(card.text, [&](ImportOutcome& done) {
                done = ImportOutcome::deleted;
                return remove_price(card.record, [&](ConstBytes price) {
                    const Result stays = cards.may_remove
                        ? cards.may_remove(card.record, price, cards.wrong_field)
                        : Result(0);
                    // A positive answer is no failure: the price stays, and the line counts as
                    // unchanged instead of deleted.
                    if (stays > 0)
                        done = ImportOutcome::unchanged;
                    return stays;
                });
            });
        if (changed_names.size() > changed_before)
            changed.push_back(card);
    }

    void ask_about_deleted()
    {
        if (deleted.empty() || wish.pass == Writing::check)
            return;
        std::vector<std::string> codes;
        for (const ListedCard& card : deleted)
            codes.push_back(name_of(card.record));
        cards.store();
        memory->brings_back = wants_deleted_back(codes);
        if (!memory->brings_back)
            return;
        // Must come before deleted is emptied, as it subtracts its size. take_over() then counts
        // those that come back.
        count_without_deleted();
        for (ListedCard& card : std::exchange(deleted, {}))
            if (cards.go_on())
                take_over(std::move(card));
    }

    void leave_deleted_for_next_time()
    {
        // After a stop nobody is asked, and the outcome doesn't mention these cards as deleted
        // here.
        memory->leave_deleted_unasked();
        count_without_deleted();
    }

    void count_without_deleted()
    {
        // Both go down by the same number, so the count of known cards in tell() stays right: 20
        // unchanged with 5 deleted here are 15 known, and 15 with 0 are 15 as well.
        memory->deleted_here -= static_cast<int>(deleted.size());
        cards.unchanged -= static_cast<int>(deleted.size());
    }

    std::string line_in_words(ConstBytes of) const
    {
        std::string words;
        for (const IndexColumn& column : columns)
            if (const std::string cell = column_text(of, column); !cell.empty())
                add_to_list(words, cell, " · ");
        return words;
    }

    ReplacedCards settle_replaced_lines()
    {
        // A former line for which no replaced card comes back is left out. Stock is looked up by
        // the line itself, other archives by the number of the card it had brought.
        std::vector<ReplacedCard> cards_of_before;
        for (const CorrectedLines::Former& former : corrected->replaced())
            if (const std::string name = line_in_words(former.line); auto card = list.has_stock()
                    ? replaced_stock(former.line, name)
                    : replaced_card(*wish.archive, former.card, name))
                cards_of_before.push_back(std::move(*card));
        return settle_replaced(cards_of_before);
    }

    std::string name_of(ConstBytes record) const
    {
        if (!list.has_cards())
            return code_of_price(record);
        const Field key = key_field(*wish.archive);
        return key.type == item_type::text ? stored::text(key.in(record))
                                           : std::to_string(stored::number(key.in(record)));
    }

    // " · Prezzo: 12,00"
    std::string value_in_words(Code field, ConstBytes card) const
    {
        for (const IndexColumn& column : columns)
            if (column.item.id == field)
                return " · " + column.title + ": " + column_text(card, column);
        // A field without a column adds nothing to the name.
        return {};
    }

    // Once it is stored the list with its costs is refused, and each would have to be typed.
    bool agrees_to_values() const
    {
        if (wish.pass == Writing::check)
            return true;
        if (stock.is_worth_nothing())
            return agreed(MGetString(text_id::TXNV), "&Importa a zero");
        // Asks only if rounding would change the worth: 12,34 in the list and 12,00 kept do, with
        // two decimals for unit prices. Where these have as many decimals as they can have, the
        // difference is accepted without a question.
        const StockWorth worth = stock.worth();
        const rules::Dec listed = in_account_currency(worth.listed), kept = in_account_currency(worth.kept);
        const int decimals = rules::settings().decimals(get_valuta_di_conto(), rules::Figure::unit_price);
        return listed == kept || decimals >= rules::most_price_decimals
            || agreed(MGetString(text_id::TXVA, {amount_in_list(listed), amount_in_list(kept)}),
                "&Importa arrotondando");
    }

    // Reads one line and sends it one way. A negative answer means that reading can't go on; a
    // line that is wrong is refused and answers 0. A positive result of line.read() is the number
    // of the column whose value can't be read.
    Result take_next()
    {
        const database::AnswerWatch answers;
        const Result read = line.read();
        if (read < 0)
            return read;
        const bool has_more = line.has_more_cells();
        // These lines hold no card. They are left before anything is counted, so they appear
        // neither in the outcome nor as the last line taken.
        if ((!line.has_text && !has_more) || (list.has_stock() && line.is_below_list())
            || line.is_count_of_cards())
            return 0;
        // This is the text for the logs. Where the list has no column for the code an empty first
        // cell stands for it: Vite;2 becomes ;Vite;2.
        std::string text = list.lacks_code ? std::string(1, list.type.separator) + file.whole_record()
                                           : file.whole_record();
        cards.line = file.number();
        // Compared again below to learn whether this line was refused, whichever of the branches
        // did it.
        const int errors = cards.errors;
        if (corrected && !list.document_in_parts())
            corrected->read(line.record);
        if (file.has_no_end())
            cards.warn(warning::last_line_without_end);
        if (file.is_respelt())
            cards.warn(warning::signs_were_respelt);
        // The first reason found is the one that is told. Values are used only after the cells fit
        // the titles, can be read, and the searches for them haven't failed.
        if (has_more)
            cards.refuse(refusal::more_cells_than_titles, text);
        else if (read > 0)
            refuse_value(read, text);
        else if (!file.refused_characters().empty())
            cards.refuse(refusal::unknown_characters, text);
        else if (const std::int32_t unread = answers.result())
            cards.refuse(unread, text);
        else if (line.wrong.reason)
            refuse_line(text);
        else if (list.has_stock())
            take_stock(text);
        else if (!list.has_cards())
            take_price(text);
        else if (wish.does == TextImport::Does::remove)
            remove_card(text);
        else if (const ListFile::Document* const document = list.document_in_parts();
                 !document || documents.complete(*document, line, text, cards))
            take_card(text);
        if (wish.counted_on != 0 && cards.errors > errors)
            counted.lacks(line.record);
        if (cards.errors > errors && has_code_of_its_card())
            cards.note_refused(line.record, text);
        // With more cells than titles a value may stand under the wrong one, so what such a line
        // seems to miss isn't collected.
        if (cards.errors > errors && !has_more)
            for (const auto& [title, name] : line.missing_cards())
                missing[title].insert(name);
        // The line at which the person gave up wasn't taken and doesn't count as the last one.
        if (!gave_up)
            last_line = file.number();
        return 0;
    }

    void refuse_line(const std::string& text)
    {
        cards.refuse(line.wrong.reason, text, line.wrong.field, line.wrong.about);
    }

    // False: a person has to say whether that one is meant.
    bool takes_code_of(const KnownCard& known, std::int32_t doubt)
    {
        // Three cases: with no card found the line stays as it is and goes on; a sure one puts its
        // code into the record, say 0042 where the list has 42; an unsure one is named in
        // line.wrong, and the caller refuses the line.
        const Field key = field_of_code(*wish.archive);
        if (!known.code.empty() && !known.is_sure) {
            line.wrong = {doubt, key.id, "Scheda: " + known.code + ' ' + known.name};
            return false;
        }
        if (!known.code.empty())
            stored::put_text(key.in(std::span(line.record)), known.code);
        return true;
    }

    bool finds_code_that_left()
    {
        if (memory
            && !takes_code_of(memory->find_rewritten(line.record, line.given), refusal::code_rewritten))
            return false;
        // take_next() has already turned away lines with a reason, so what stands in line.wrong
        // here was found just now.
        if (line.has_day_as_code())
            line.wrong = {refusal::code_is_date, key_field(*wish.archive).id};
        return line.wrong.reason == 0;
    }

    void remove_card(const std::string& text)
    {
        // A rewritten code is put right first, because the search for lost zeros starts from the
        // code in the record. In doubt nothing is removed. The fields stay empty, as a removal
        // writes none.
        if (finds_code_that_left()
            && takes_code_of(find_with_zeros(*wish.archive, line.record, cards.last_known_card()),
                refusal::perhaps_lost_zeros))
            remove({line.record, {}, {}, text, file.number()});
        else
            refuse_line(text);
    }

    // Some lists have no codes, and others have lost the zeros of theirs: brought in again, their cards would
    // stand here twice.
    bool finds_own_card()
    {
        if (wish.archive->code == DBCF::code)
            return finds_own_party();
        // The codes in a program's list are taken as they stand, without a search for similar
        // cards.
        if (wish.by == ImportedBy::program)
            return true;
        if (wish.archive->code != DBMG::code)
            return takes_code_of(find_with_zeros(*wish.archive, line.record, cards.last_known_card()),
                refusal::perhaps_lost_zeros);
        const RecordRef<DBMG::Stored> article {std::span(line.record)};
        // Asked before takes_code_of(), which may write a code into this same record; afterwards
        // it would no longer be blank.
        const bool lacks_code = article.blank(DBMG::MGCD);
        const CalledArticle known = list.articles.find(article,
            {list.is_of_supplier ? &list.supplier : nullptr, list.is_exported || list.has_ids,
                cards.last_known_card()});
        if (!takes_code_of(known, known.doubt))
            return false;
        if (!lacks_code)
            return true;
        // Neither a code nor an article was found. A list of our own goes on with a new article,
        // while one of a supplier must first get a code from his.
        if (known.code.empty())
            return !list.is_of_supplier || gives_code_to_new_article();
        // An article found without its code keeps these fields and its name. What remains of the
        // line is written, once its prices are brought to the unit of the article found.
        for (const Field& field : known.kept)
            line.leave_out(field);
        line.long_name.clear();
        return line.takes_prices_of_unit(find_record(DBMG::by_code(known.code)));
    }

    // The supplier's own, where no article of ours has it, nor several have his or the barcode.
    bool gives_code_to_new_article()
    {
        RecordRef<DBMG::Stored> article {std::span(line.record)};
        const auto listed = article[DBMG::supplier.front()];
        // With ab12 in the list the code would be AB12. It is free only if no supplier's code, no
        // article and no barcode here answers to it; even then the article is new only where the
        // supplier's settings let new ones in.
        const std::string code = utf8_to_capitals(listed[DBMG::Supplier::own_code]);
        const bool names_supplier = !list.supplier.code.empty() || !listed.blank(DBMG::Supplier::party);
        const bool is_called_so = !list.articles.suppliers_with(from_utf8(code)).empty();
        const bool is_unknown = !is_called_so && !has_card_with_code(DBMG::code, from_utf8(code))
            && (article.blank(DBMG::barcode) || !has_record(DBMG::by_barcode(article[DBMG::barcode])));
        const bool is_new = is_unknown && list.supplier.adds_new;
        // Three reasons: the article is unknown but new ones aren't wanted; his code is known here
        // but the line doesn't name the supplier; or the code or barcode is taken, and the person
        // must give one.
        if (!is_new)
            line.wrong = {is_unknown                  ? refusal::article_not_ours
                    : is_called_so && !names_supplier ? refusal::supplier_of_code_missing
                                                      : refusal::code_missing,
                DBMG::MGCD.id};
        else if (!company_status()[SYST::automatic_article_codes]) {
            article.set(DBMG::MGCD, code);
            // The list had no such field, and only the fields of the line are written. With
            // automatic codes the record stays without one.
            line.add(DBMG::MGCD);
        }
        return is_new;
    }

    bool finds_own_party()
    {
        RecordRef<DBCF::Stored> party {std::span(line.record)};
        // A code of one character is only the letter: an empty cell and C are searched for, C0012
        // is taken as it is.
        const bool is_to_find = party[DBCF::CFCD].size() <= 1 && wish.by == ImportedBy::person;
        const auto find
            = [&] { return is_to_find ? find_same_party(party, cards.last_known_card()) : KnownCard(); };
        KnownCard known = find();
        // The letter is asked for only where it matters: it is missing, and no card was surely
        // found. Once said, it is put on later lines without one as well. The search is then
        // repeated, because the record has changed.
        if (is_to_find && (!known.is_sure || !letter.empty()) && wish.pass == Writing::commit
            && party.blank(DBCF::CFCD) && (!known.code.empty() || list.lines_are == PartyLines::cards)) {
            if (!complete_letter())
                return false;
            known = find();
        }
        if (!takes_code_of(known, refusal::perhaps_known_party))
            return false;
        if (!known.code.empty())
            complete_known_party(known);
        else if (party[DBCF::CFCD] == "C")
            party.set(DBCF::CFCD, "");  // a new card is a customer's, and gets a free number when it is saved
        return true;
    }

    // The list doesn't tell whether its new ones are customers or suppliers. False: the person leaves it.
    bool complete_letter()
    {
        if (letter.empty()) {
            constexpr std::int32_t suppliers = 2, customers = 3;
            cards.store();
            const std::int32_t answer = GenericAlert(MGetString(text_id::TXCF), 1, id("focl"));
            // Any other answer gives the list up: take_card() drops this line without an error,
            // and the loop in run() ends.
            gave_up = answer != suppliers && answer != customers;
            letter = answer == suppliers ? "F" : "C";
        }
        RecordRef<DBCF::Stored>(std::span(line.record)).set(DBCF::CFCD, letter);
        return !gave_up;
    }

    // Its empty cells have left what was proposed to him when he was new.
    void complete_known_party(const KnownCard& known)
    {
        for (const Field& field : known.kept)
            if (cards.holds_vat_number(field.id))
                cards.warn(warning::number_was_kept, field.id);
        // What isn't among the given fields isn't written, so the party keeps its code, the values
        // for which the line has empty cells, and those in known.kept.
        std::erase_if(line.given, [&](const Field& field) {
            return field.id == DBCF::CFCD.id || is_among(line.empty, field) || is_among(known.kept, field);
        });
        line.find_countries();  // his is known now
        line.take_countries_off();
    }

    // A bill of ours has the date of its list since it was given a bank, before any file has left.
    bool is_at_bank() const
    {
        const RecordView<DBEF::Stored> bill(line.record);
        // A date alone proves little where the bill may just be planned. From a list with our
        // numbers a bill with a date but no list number is not yet at the bank; the same line from
        // another program is.
        const bool may_be_planned = list.has_ids || line.state == ListedState::to_present;
        return line.state == ListedState::at_bank || !bill.blank(DBEF::list_number)
            || (!bill.blank(DBEF::list_date) && !may_be_planned);
    }

    static bool is_still_to_send(ConstBytes known)
    {
        const RecordView<DBEF::Stored> bill(known);
        return !was_sent(bill) && !bill[DBEF::paid];
    }

    // Where an earlier list had it still to present. Nothing else of it changes.
    void bring_to_bank(ConstBytes known)
    {
        // Starts from the bill as it stands and lays only the list's date and number over it. The
        // result goes back into line.record, since take_over() writes from there.
        Record<DBEF::Stored> bill(known);
        std::erase_if(line.given, [](const Field& field) {
            return field.id != DBEF::list_date.id && field.id != DBEF::list_number.id;
        });
        for (const Field& field : line.given)
            field.copy(line.record, bill.bytes());
        bill.set(DBEF::in_list).set(DBEF::definitive);
        // The two marks set above are in this field, which the list doesn't give by itself;
        // without it they wouldn't be written.
        add_once(line.given, DBEF::state);
        std::ranges::copy(bill.bytes(), line.record.begin());
    }

    // An open item, or a bill of another program. False: it is done with, or refused.
    bool complete_owed(const std::string& text)
    {
        // An empty cell says nothing here and mustn't count as given when the rest of the item or
        // bill is worked out.
        std::erase_if(line.given, [this](const Field& field) { return is_among(line.empty, field); });
        if (!(wish.archive->code == DBPA::code ? complete_item(text) : complete_foreign_bill(text)))
            return false;
        // line.empty has to stay a part of line.given, from which these fields were just removed.
        line.empty.clear();
        return true;
    }

    bool complete_item(const std::string& text)
    {
        // The item is sought by what the line says of it, as its number is another program's. One
        // paid here already needs no balance in the list and is passed over.
        const std::vector<std::byte> known = known_item(RecordView<DBPA::Stored>(line.record));
        const bool is_paid_here = !known.empty() && is_zero(RecordView<DBPA::Stored>(known)[DBPA::balance]);
        if (line.lacks_balance()) {
            if (is_paid_here)
                pass_over(text);
            else
                cards.refuse(
                    list.document_in_parts() ? refusal::document_in_parts : refusal::balance_missing, text);
            return false;
        }
        // With what has been paid. Of several lines only the first one's cells are given.
        const bool said_the_same = !list.document_in_parts() && stands_in(known);
        // Changes the record and the given fields, so the comparison with the known item is made
        // both before and after it: the line may agree in one form and not in the other.
        const std::int32_t answer = complete_open_item(RecordRef<DBPA::Stored>(line.record), line.given);
        if (leaves_to_desk(known, answer, text))
            return false;
        // The list says that nothing is left to pay. If 120,00 is still open here, the line is
        // refused, so that nobody overlooks it. If the item is paid here or unknown, the line is
        // passed over and counted in paid_items.
        const bool is_paid = answer == refusal::item_without_amount && is_among(line.given, DBPA::balance);
        const bool is_open_here = is_paid && !known.empty() && !is_paid_here;
        if (said_the_same || (is_paid && !is_open_here) || stands_in(known) || has_been_paid_alike(known)) {
            paid_items += is_paid;
            pass_over(text);
            return false;
        }
        if (refuses_or_warns(is_open_here ? refusal::item_open_here : answer, text))
            return false;
        line.given.push_back(DBPA::whole_document);
        // With the number of the item that is here the line changes that one, instead of adding a
        // second.
        if (corrects(known))
            RecordRef<DBPA::Stored>(line.record)
                .set(DBPA::number, RecordView<DBPA::Stored>(known)[DBPA::number]);
        return true;
    }

    bool complete_foreign_bill(const std::string& text)
    {
        const RecordRef<DBEF::Stored> bill(line.record);
        // A missing amount is an error only in a list that has figures in one of these two
        // columns. A list without amounts is left to complete_bill().
        if (!says_amount(bill)
            && (list.has_figures_in(DBEF::amount) || list.has_figures_in(first_instalment()))) {
            cards.refuse(refusal::bill_without_amount, text);
            return false;
        }
        const std::int32_t answer = complete_bill(bill, line.given, is_at_bank(), bills);
        // Sought after complete_bill(), so that the search uses the completed record.
        const std::vector<std::byte> known = bills.find(bill);
        if (leaves_to_desk(known, answer, text))
            return false;
        // The bill stands here as still to send and the list has it at the bank. Only that step is
        // taken over, so what complete_bill() answered about the rest of the line isn't looked at.
        if (!known.empty() && is_at_bank() && is_still_to_send(known)) {
            bring_to_bank(known);
            return true;
        }
        if (stands_in(known)) {
            pass_over(text);
            return false;
        }
        return !refuses_or_warns(answer, text);
    }

    // The line doesn't tell its card any more: somebody has corrected that at the desk.
    bool leaves_to_desk(ConstBytes known, std::int32_t answer, const std::string& text)
    {
        // Applies only to a line that would otherwise make a new card. If it had brought one
        // before, that one was altered here, and storing the line would put a second beside it.
        const bool would_be_new = known.empty() && (answer == 0 || warns(answer));
        if (!would_be_new || !corrected || !corrected->has_its_card())
            return false;
        ++corrected->changed_here;
        pass_over(text);
        return true;
    }

    // True: the line is refused.
    bool refuses_or_warns(std::int32_t answer, const std::string& text)
    {
        if (answer == 0)
            return false;
        if (warns(answer))
            cards.warn(answer);
        else
            cards.refuse(answer, text);
        return !warns(answer);
    }

    // The list has another amount by now for an open item that nothing has come for yet.
    bool corrects(ConstBytes known) const
    {
        if (known.empty() || (corrected && corrected->has_come()))
            return false;
        // The item is corrected only while it has no entry and no DBRP record, and the sign stays
        // the same. With 100,00 here, 80,00 and 17,60 in the list make 97,60 and replace it;
        // -97,60 wouldn't. A date or reason in the list must agree as well.
        const RecordView<DBPA::Stored> item(line.record), here(known);
        const rules::LireEuro owed = rules::sum(item[DBPA::taxable], item[DBPA::vat]);
        return here[DBPA::entry] == 0 && !has_record(DBRP::by_item(here[DBPA::number]))
            && owed.euro.sign() == here[DBPA::total].euro.sign()
            && std::ranges::all_of(
                std::array<Field, 2> {DBPA::document_date, DBPA::reason}, [&](const Field& field) {
                    return !is_among(line.given, field) || says_the_same(field, known);
                });
    }

    // Of an open item as much has been paid here as in the program before.
    bool has_been_paid_alike(ConstBytes known) const
    {
        if (known.empty())
            return false;
        // Example: an item of 122,00 has 50,00 left here. A line whose taxable amount and tax make
        // 50,00, with a total of 122,00 or none, says the same and brings nothing new.
        const RecordView<DBPA::Stored> item(line.record), here(known);
        return !is_same(here[DBPA::balance], here[DBPA::total])
            && is_same(rules::sum(item[DBPA::taxable], item[DBPA::vat]), here[DBPA::balance])
            && (is_zero(item[DBPA::total]) || is_same(item[DBPA::total], here[DBPA::total]));
    }

    void take_card(const std::string& text)
    {
        if (corrected && list.document_in_parts())  // its lines are one by now
            corrected->read(line.record);
        if (wish.archive->code == DBCF::code)
            line.name_party();
        const database::AnswerWatch answers;
        const bool is_clear = finds_code_that_left() && finds_own_card();
        // A search that couldn't read looks like one that found nothing. Going on would store a
        // second card, so the line is refused.
        if (const std::int32_t unread = answers.result())
            return void(cards.refuse(unread, text));
        if (!is_clear)
            return gave_up ? void() : refuse_line(text);
        if (const std::string group = missing_group(wish.archive->code, line.record); !group.empty())
            return void(cards.refuse(refusal::no_such_group, text, key_field(*wish.archive).id,
                "Manca: " + group + ", che sono le prime due lettere del codice"));
        if (!line.complete())
            return refuse_line(text);
        if (wish.archive->code == DBPA::code || is_foreign_bill()) {
            if (!complete_owed(text))
                return;
        } else if (wish.archive->code == DBEF::code) {
            // A bill of our own list, found by its number, is only completed with its instalment
            // and then changed like any other card.
            complete_instalment();
        }
        if (checked_parties.contains(text))
            return pass_over(text);
        // Elsewhere nobody has said that a new one is to be empty there.
        const int only_line = list.lines_are == PartyLines::sites ? 0 : file.number();  // of its card
        const ImportOutcome done = take_over({line.record, line.given,
            line.was_exported() && !is_known_article() ? std::vector<Field>() : line.empty, text, only_line});
        // Counts new articles by the part of the name that fits on the card. Two long names with
        // the same beginning make 2 under one key.
        if (done == ImportOutcome::imported && wish.archive->code == DBMG::code && line.name_goes_on)
            ++long_names[folded(RecordView<DBMG::Stored>(line.record).characters(DBMG::description))];
        if (corrected)
            corrected->note_taken(done, cards.taken);
        // Lets later lines of the same list find this bill, so that a repeated one is recognised.
        if (wish.archive->code == DBEF::code && cards.reason == 0 && cards.taken != 0)
            bills.note(cards.taken, RecordView<DBEF::Stored>(line.record));
        if (wish.pass == Writing::check && cards.reason == 0 && wish.archive->code == DBCF::code)
            checked_parties.insert(text);
    }

    // Elsewhere several lines may be of one card, or the program gives the code.
    bool has_code_of_its_card() const
    {
        return wish.archive->code == DBMG::code
            || (wish.archive->code == DBCF::code && list.lines_are == PartyLines::cards
                && RecordView<DBCF::Stored>(line.record)[DBCF::CFCD].size() > 1);
    }

    bool is_known_article() const
    {
        return wish.archive->code == DBMG::code
            && has_card_with_code(
                DBMG::code, to_capitals(RecordView<DBMG::Stored>(line.record).characters(DBMG::MGCD)));
    }

    bool says_the_same(const Field& field, ConstBytes known) const
    {
        // Texts also agree if they differ only in capitals, as Rossi and ROSSI. Numbers and dates
        // must hold the same value.
        const ConstBytes said = field.in(ConstBytes(line.record)), here = field.in(known);
        return holds_the_same(field, said, here)
            || (field.type == item_type::text
                && utf8_to_capitals(stored::text(said)) == utf8_to_capitals(stored::text(here)));
    }

    // The line says nothing else than the card that is here. Its number is another program's.
    bool stands_in(ConstBytes known) const
    {
        // Only the given fields are compared, without the key. With no card known the answer is
        // false, even if the line gives nothing.
        return !known.empty() && std::ranges::all_of(line.given, [&](const Field& field) {
            return field.id == key_field(*wish.archive).id || says_the_same(field, known);
        });
    }

    // Of another program's list, whose numbers may be those of other bills here. What else names a bill that
    // stands already changes it.
    bool is_foreign_bill() const
    {
        if (wish.archive->code != DBEF::code || (list.is_exported && line.has(DBEF::number)))
            return false;
        const auto differs = [this](const Field& field, ConstBytes known) {
            return line.has(field) && !is_same(field, line.record, known);
        };
        // A number alone proves nothing: the bill is ours if it is found and neither the party nor
        // the invoice differs. A field that the line lacks can't differ.
        const auto known = find_record(DBEF::by_number(RecordView<DBEF::Stored>(line.record)[DBEF::number]));
        const Field* const invoice = list.field_at(DBEF::document.front().offset);
        return !known || differs(DBEF::party, known.bytes()) || (invoice && differs(*invoice, known.bytes()));
    }

    // Says how the value is to be written.
    void refuse_value(std::int32_t column, std::string_view text)
    {
        // Columns are counted from 1: for column 3 the field is fields[2], and the loop below
        // reads three cells, so that the third is left in cell. The line is gone through again
        // because only the column's number was kept, not its text.
        const IndexColumn& field = fields[static_cast<std::size_t>(column) - 1];
        IEMField cell;
        file.again();
        for (std::int32_t i = 0; i < column && file.next_field(cell); ++i) { }
        file.finish();
        cards.refuse(refusal_of_value(cell.text, field.item.type, field.item.length), text, field.item.id);
    }

    // Nothing has changed until its movement is stored.
    void take_stock(const std::string& text)
    {
        // Lines are gathered in stock here and stored by run() after the last one. A line without
        // a quantity adds nothing and is only counted.
        line.complete_stock();
        if (wish.counted_on != 0)
            return take_count(text);
        const bool has_none = RecordView<DBRM::Stored>(line.record).blank(DBRM::quantity);
        const std::int32_t refused = has_none ? 0 : stock.add(cards, line.record, line.given, text);
        // The list has come before, and its stock is open already. The line is passed over, and
        // counts as changed here only if the opening now differs from what it says. From a list
        // that hasn't come before it is refused.
        if (refused == refusal::stock_is_opened && corrected && corrected->has_come()) {
            corrected->changed_here += !is_opened_so(line.record);
            return pass_over(text);
        }
        if (refused)
            return void(cards.refuse(refused, text));
        if (corrected && !has_none)
            corrected->note_taken(ImportOutcome::imported);
        ++stock_lines;
        pass_over(text);
    }

    void take_count(const std::string& text)
    {
        // An article without a quantity wasn't counted, which is not the same as a count of zero,
        // so its stock stays as it is.
        if (!line.says(DBRM::quantity)) {
            ++stock_lines;
            return pass_over(text);
        }
        if (const std::int32_t refused = counted.add(line.record, text))
            cards.refuse(refused, text);
    }

    void pass_over(const std::string& text)
    {
        // Stores nothing but still goes through cards, so that the line is counted as unchanged.
        // Callers with a reason of their own raise their counter as well, and tell() subtracts it.
        cards.take(text, [](ImportOutcome& done) {
            done = ImportOutcome::unchanged;
            return Result();
        });
    }

    void take_price(const std::string& text)
    {
        if (!finds_code_that_left())
            return refuse_line(text);
        // Needed twice: to take the tax off the price, and then to bring it to the article's unit.
        // The tax goes first.
        const auto article = article_of_price(line.record);
        if (list.has_prices_with_vat)
            line.take_vat_off_price(article);
        if (!line.takes_prices_of_unit(article))
            return refuse_line(text);
        const std::string code = code_of_price(line.record);
        if (cards.stood_before(code, text))
            return;
        ListedCard price {line.record, line.given, line.empty, text, file.number()};
        if (wish.does == TextImport::Does::remove)
            remove(price);
        else
            take_over(std::move(price));
        // Noted only if the price wasn't refused, so that a wrong line doesn't stand in the way of
        // a right one with the same code further down.
        if (cards.reason == 0)
            cards.note_line(code, text);
    }

    Result write_price(const ListedCard& card, std::span<const Field> given, ImportOutcome& done)
    {
        // Leads prices through the same join() as cards. It passes the fields given by
        // take_over(), from which empty prices may have been removed, and not those of the card.
        const auto join = [&](std::span<std::byte> text, ConstBytes price) {
            return cards.join(text, given, price, cards.wrong_field);
        };
        return store_price(card.record, join, done);
    }

    const TextImport& wish;
    const FileSpec& path;
    // The order of the members is the order in which they are built: line takes list and cards,
    // and fields and file refer into list.
    CardImport cards;
    ListFile list;
    const TextFields columns = all_text_fields(*wish.archive);  // of its cards; the list may have some
    const TextFields& fields = list.fields;
    RecordText& file = list.file;
    ListLine line;
    std::optional<ListMemory> memory;         // of a list that had left from here
    std::optional<EarlierLists> earlier;      // of any other, but of bills
    std::optional<CorrectedLines> corrected;  // of lists whose cards no code tells
    std::vector<ListedCard> changed;          // here since then, and the list wants them deleted
    std::vector<std::string> changed_names;   // likewise
    std::vector<ListedCard> deleted;          // here, since then
    std::vector<ListedCard> kept;             // with something that the list has otherwise
    ListedCard at_hand;
    bool takes_prices_off = false;  // where its cell is empty: the person wants it
    ItemsInParts documents;
    KnownBills bills;
    MissingCards missing;
    LongNames long_names;
    std::set<std::string> checked_parties;  // that a check hasn't stored, and so doesn't find
    OpeningStock stock;
    CountedStock counted {wish.counted_on};
    FormerPrices former_prices;
    bool brings_stock = false;
    std::string letter;    // of the new ones, once the person has said whose they are
    bool gave_up = false;  // instead
    int last_line = 0;     // that has been taken
    int stock_lines = 0;   // that went into it, or have none
    int paid_items = 0;    // of which nothing is left to pay
};

}

// What was counted on New Year's Eve would become the stock of a year ago, and all that has moved since would
// change it.
static bool opens_year_that_is_meant()
{
    const rules::FiscalYear& year = rules::settings().year();
    // The opening lies on the first day, so movements are looked for from the second on. For a
    // year from 1 January to 31 December that is over, one on 2 January is enough for the
    // question; in the current year, or with no movements, none is asked.
    const auto next_day = static_cast<DayNumber>(year.start + 1);
    auto moved = scan_between(DBMV::by_date(next_day), DBMV::by_date(year.end));
    if (year.end >= today() || moved.begin() == moved.end())
        return true;
    return work_is_agreed("Queste giacenze saranno quelle del " + day_in_words(year.start)
            + ", e i movimenti di quell'anno le cambiano. Se le hai contate alla fine dell'anno, apri "
              "prima il nuovo esercizio, da Manutenzione > Elaborazioni, o passa a quello.",
        "&Importa");
}

// A plain list of movements has what lies on the shelves.
static Result import_stock(TextImport list, const FileSpec& file, std::string_view titles)
{
    // The list is a copy, because its day, archive and fields are changed below. Import refers to
    // this copy, which lives until run() has returned.
    if (!is_opening_stock(titles))
        return refusal::movement_rows_needed;
    if (!year_has_begun())
        return refusal::year_not_begun;  // its first day is theirs
    // A program isn't asked, and its counted_on stays as it came. A person names the day even for
    // a check, while the question about the year comes only before storing.
    if (list.by == ImportedBy::person) {
        if (list.pass == Writing::commit && !opens_year_that_is_meant())
            return database::code::cancelled;
        const std::optional<DayNumber> day = day_when_counted(titles);
        if (!day)
            return database::code::cancelled;
        list.counted_on = *day;
    }
    // The wish was made for movements, but the lines are read as opening stock, so the fields have
    // to be those of that archive.
    list.archive = &opening_stock();
    list.fields = all_text_fields(*list.archive);
    return Import(list, file).run();
}

static Result import_with_rows(const TextImport& wish, const FileSpec& file, const FirstLine& first)
{
    // An empty file and a list of cards parted by tabulators can be read as they are. With another
    // separator a tabulated copy is made first.
    if (first.text.empty() || (first.is_of_cards && first.separator == '\t'))
        return import_cards(wish, file, false);
    if (first.is_of_cards) {
        // The copy must last until import_cards() is done with its path, so the return stays
        // inside this block. The original file is passed along with it.
        TabulatedCopy copy;
        const Result written = copy.write(file, first.separator);
        return written.ok() ? import_cards(wish, copy.path, false, file) : written;
    }
    if (wish.archive->code == DBCS::code && wish.does == TextImport::Does::store
        && lists_discounts(first.text)) {
        // Read before the cards are imported, and alive until they are: import_cards() gets its
        // path and a callback that refers to it.
        ListedDiscounts discounts(first.text);
        if (!goes_on_without(discounts.unknown_columns()))
            return database::code::cancelled;
        const Result read = discounts.read(file);
        return read.ok()
            ? import_cards(wish, discounts.path(), false, file, [&discounts] { return discounts.write(); })
            : read;
    }
    // What follows takes plain lists without rows, and those can't remove anything from such an
    // archive.
    if (wish.does == TextImport::Does::remove)
        return refusal::export_to_remove;
    if (comes_with_rows_alone(*wish.archive))
        return refusal::rows_needed;
    if (wish.archive->code == DBMV::code)
        return import_stock(wish, file, first.text);
    // An open item is whole without rows: its instalments follow from its terms.
    TextImport items = wish;
    items.fields = all_text_fields(*wish.archive);
    return Import(items, file).run();
}

// 0, or why it is no text that can be read, as its first bytes tell.
static std::int32_t refusal_of_format(const FileSpec& path)
{
    // At most four bytes are read. A shorter file, or one that can't be opened, leaves the rest at
    // zero.
    std::array<char, 4> first {};
    std::ifstream(path, std::ios::binary).read(first.data(), first.size());
    const std::string_view mark(first.data(), first.size());
    if (mark == "PK\x03\x04" || mark == "\xD0\xCF\x11\xE0")
        return refusal::file_is_workbook;
    return is_in_utf16(mark) ? refusal::text_is_utf16 : 0;
}

Result do_import(const TextImport& wish, const FileSpec& file)
{
    // Only a certain no ends here. If the question itself fails, the import goes on, and opening
    // the file gives the reason.
    if (std::error_code unknown; !std::filesystem::exists(file, unknown) && !unknown)
        return file_error::not_found;
    if (const std::int32_t refused = refusal_of_format(file))
        return refused;
    const FirstLine first = first_line_of(file);
    // Comes first, because a list of changes is recognised by its first line, whatever archive was
    // chosen.
    if (first.is_of_changes)
        return import_changes(wish, file, first);
    // Such a list isn't held against other archives below; import_with_rows() recognises it by the
    // same test. Nor is a program's list, as the message needs a person who can choose again.
    const bool are_discounts = wish.archive->code == DBCS::code && lists_discounts(first.text);
    if (const archinfo* const listed = wish.by == ImportedBy::person && !are_discounts
            ? listed_archive(*wish.archive, first.text)
            : nullptr) {
        const std::string name(listed->definition->name);
        const std::string chosen(wish.archive->definition->name);
        say_outcome(comes_with_rows_alone(*wish.archive) && !first.is_of_cards
                ? MGetString(text_id::TXAR, {name, chosen})
                : MGetString(text_id::TXAL, {name, chosen, name}));
        return database::code::cancelled;
    }
    return has_lines_of_rows(*wish.archive) ? import_with_rows(wish, file, first) : Import(wish, file).run();
}

Result import_balance_sheet_items(const FileSpec& file, ImportedBy by)
{
    const archinfo& items = *getnamedarchinfo(id("TBXE"));
    // The wish is a temporary, which is enough, since the import is over before this statement
    // ends.
    const Result read = do_import({.archive = &items, .fields = all_text_fields(items), .by = by}, file);
    // Only a program's failure is also told at the desk; the result goes back to the caller in
    // both cases.
    if (by == ImportedBy::program && !read.ok())
        tell_at_desk(MGetString(text_id::UGCE) + "\n\n" + failure_in_words(read));
    return read;
}

}

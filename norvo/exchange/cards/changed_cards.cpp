/*
 * Reads a file of changes step by step and hands each card to the importer of its archive. A
 * header line is kept in `next` until its archive is open; then the card line is read, and becomes
 * a row, a price, a request for lost cards or a change that ChangesHere stores. Rows gather until
 * the card that owns them comes. Whatever can't be taken yet goes as text into `waiting`. The
 * counts of an archive reach the outcome only when it is ended, so end() has to be called before
 * outcome() is complete.
 */
#include "norvo/exchange/cards/changed_cards.h"

#include "common/errors.h"
#include "common/spreadsheets.h"
#include "common/transfers.h"
#include "common/upkeep.h"
#include "database/archive.h"
#include "database/exchanged_cards.h"
#include "kt4/base/text.h"
#include "norvo/cards/lost_digits.h"
#include "norvo/exchange/cards/card_lines.h"
#include "norvo/exchange/cards/change_lines.h"
#include "norvo/exchange/cards/changes_here.h"
#include "norvo/exchange/cards/codes_there.h"
#include "norvo/exchange/cards/list_prices.h"
#include "norvo/exchange/cards/lost_cards.h"
#include "norvo/exchange/cards/typed_text.h"
#include "norvo/session/company_records.h"
#include "norvo/session/company_turns.h"
#include "norvo/session/sharing.h"
#include "records/DBLI.h"
#include "records/DBLP.h"

#include <algorithm>
#include <ctime>
#include <functional>
#include <limits>
#include <memory>
#include <optional>
#include <utility>

namespace norvo {

namespace {

class ChangedCards final : public CardText {
public:
    explicit ChangedCards(const CardTextWish& wish)
        : wish(wish)
        , names(names_for(wish))
    {
        // A file that doesn't open is reported by the first take_next(), as a constructor has no
        // result to give.
        opened = file.open(wish.file);
    }

    Result take_next() override
    {
        if (!opened.ok())
            return opened;
        // Cards that the other side has asked for leave in portions, one per call, before another
        // header is read.
        if (lost.has_more())
            return lost.let_some_leave();
        if (!next) {
            if (const Result read = file.next(lines); !read.ok()) {
                if (file.is_cut())
                    all.damaged_line = file.number() + 1;
                return read;
            }
            // Kept because the log and the waiting text need the header together with its card,
            // which is read later.
            first_line = file.whole_record();
            next = ChangeHeader::in(file.record());
            file.finish();
            // Without a header it isn't known what the following line belongs to. Reading stops as
            // if the file ended here, and damaged_line tells where.
            if (!next) {
                all.damaged_line = file.number();
                return file_error::end_of_file;
            }
        }
        // Here `next` stays set. For a change of another company of this installation the
        // following call begins with the same header, without reading, and goes on once
        // zrt_udp.company is that company.
        if (const Result turned = turn_to(*next); !turned.ok() || is_elsewhere())
            return turned;
        const ChangeHeader header = *std::exchange(next, std::nullopt);
        if (header.action == card_change::asks && wish.from_exchange && company == zrt_udp.company)
            return send_again();
        if (cards)
            return take(header);
        // No importer is open for an archive that isn't read, but its card line must still be
        // passed over, or it would be taken for a header.
        const Result passed = file.next(lines, RecordText::Slashes::begin_record);
        file.finish();
        return passed;
    }

    bool go_on(const std::function<bool()>& serve) override
    {
        // Without an importer there is work only while lost cards are leaving.
        return cards ? cards->go_on(serve) : !lost.has_more() || serve();
    }
    Result end() override { return end_archive(); }
    std::int64_t position() const override { return file.position(); }
    std::int64_t length() const override { return file.length(); }
    Outcome outcome() const override { return all; }

private:
    // Only archives that we would send too, or a person brings.
    bool is_taken(Code code) const
    {
        return code == DBLP::code || leaves_when_changed(code)
            || (!wish.from_exchange && is_of_one_side(code));
    }

    // Prices belong to their lists. A person hears of cards that aren't taken.
    const archinfo* archive_to_read(Code code) const
    {
        return is_taken(code) || !wish.from_exchange
            ? getnamedarchinfo(code == DBLP::code ? DBLI::code : code)
            : nullptr;
    }

    bool is_elsewhere() const
    {
        // With three companies and number 1 at work, a change for 2 is elsewhere. One for 7 isn't,
        // as nobody here could take it, and is refused later; -1 stands for an archive that all
        // share.
        return wish.from_exchange && company >= 0 && company < number_of_companies()
            && company != zrt_udp.company;
    }

    // The companies of an archive may share its customers and articles, also with one that isn't here.
    // Another branch sends, and marks, those with its first company: any other one has them for itself.
    bool is_of_another_company(const HeadMark& mark) const
    {
        // From a person, an unmarked card of another company that exists here is refused only if
        // the companies keep this archive apart.
        return company >= 0 && company != zrt_udp.company
            && (company < number_of_companies() || wish.from_exchange || !mark.card.empty()
                || xx_is_separate_db(archive, company_status()[SYST::separate_archives]));
    }

    // Each archive has an importer, and logs, of its own.
    Result turn_to(const ChangeHeader& header)
    {
        const archinfo* const known = archive_to_read(header.archive);
        const bool is_shared = known && database::find_archive(known->code)->home == database::Home::shared;
        const bool is_request = header.action == card_change::asks;
        // A request keeps its company even for a shared archive, since only that company is to
        // answer it.
        const int wanted = is_request || (known && !is_shared) ? header.company : -1;
        if (cards && header.archive == archive && wanted == company)
            return 0;
        // Must come before `archive` is set, because ending the old one clears it.
        if (const Result ended = end_archive(); !ended.ok())
            return ended;
        archive = header.archive;
        company = wanted;
        if (!known || is_elsewhere())
            return 0;
        const FileSpec logs = wish.known_as.empty() ? wish.file : wish.known_as;
        // The first archive gets no number, the second 2, the third 3. So one that comes up again
        // later in the file doesn't get the log name of its first part.
        const std::string part = parts++ == 0 ? "" : std::to_string(parts);
        types.emplace(known->code, names);
        cards.emplace(
            *known, logs.substr(0, logs.rfind('.')) + '_' + code_text(archive) + part + ".txt", wish.pass);
        // All bits are set for the exchange, so that it passes every test of a right.
        cards->rights = wish.from_exchange ? -1 : get_permission(known->code, right::any);
        cards->may_lack_zeros = !wish.from_exchange;
        cards->heading = types->heading_of_log();
        // It takes the types and the importer by reference, so both have to exist first.
        here.emplace(wish, known->code, *types, *cards);
        return 0;
    }

    Result end_archive()
    {
        if (!cards)
            return 0;
        const Result ended = cards->end();
        all.imported += cards->imported;
        all.created += cards->created;
        all.known += cards->unchanged;
        all.errors += cards->errors;
        all.warnings += cards->warnings;
        all.marked += cards->marked;
        all.rewritten += cards->rewritten;
        // Of all archives the refusal that hit the most cards is reported; on a tie the earlier
        // one stays.
        if (auto refusal = cards->common_refusal(); refusal.cards > all.common_refusal.cards)
            all.common_refusal = std::move(refusal);
        if (cards->errors > 0)
            all.error_logs.push_back(cards->error_log());
        if (cards->warnings > 0)
            all.warning_logs.push_back(cards->warning_log());
        // It goes before the importer to which it refers. The log names were fetched above for the
        // same reason: afterwards there is nothing to ask.
        here.reset();
        cards.reset();
        archive = 0;
        return ended;
    }

    Result send_again()
    {
        const Result read = file.next(lines);
        FieldChanges asked(file.record());
        file.finish();
        if (!read.ok())
            return read;
        lost.look_for(asked);
        if (wish.others_wait) {  // they may be among those that are asked for
            const Kt2DateTime now = Kt2LocalOSToDateTime(std::time(nullptr));  // as cards are stamped
            // The copy that waits carries the moment of this answer.
            asked.moments[FieldChanges::answered] = as_number(now);
            wait(first_line + '\r' + asked.text());
            ++all.known;
        }
        return 0;
    }

    void wait(const std::string& text)
    {
        // The lines with the column names go first, and once, so that the waiting text can be read
        // like a file that has just come.
        if (waiting.empty())
            for (const std::string& line : names)
                waiting += line + '\r';
        waiting += text + '\r';
    }

    Result take(const ChangeHeader& header)
    {
        if (const Result read = file.next(lines, RecordText::Slashes::begin_record); !read.ok()) {
            all.damaged_line = file.number() + 1;
            return read;
        }
        const ChangeEnding ending = ChangeEnding::of(file.record());
        const HeadMark mark = ending.mark;
        // A row is only collected. Marks, rights and company are examined when its card comes.
        if (header.action == card_change::row)
            return take_row(mark.columns);
        // Taken out at once, so that the rows of a card that is refused or known don't stick to
        // the next one.
        CardRows with_rows = std::exchange(rows, {});
        const std::string text = std::exchange(text_of_rows, {}) + first_line + '\r' + file.whole_record();
        const std::string more(ending.more);
        std::int32_t taken = 0;
        // Above 0 the change with this mark has been noted before: it counts as known and isn't
        // stored twice. The result is cut to 0 then, so 1 gives 0, while an error such as -5 is
        // passed on.
        const Result known = mark.card.empty() ? Result(0) : card_of_mark(archive, mark.card, taken);
        if (known != 0) {
            file.finish();
            all.known += known.ok();
            return std::min(known.code, 0);
        }
        const std::int32_t refused = !is_taken(archive) ? refusal::archive_without_changes
            : is_of_another_company(mark)               ? refusal::card_of_other_company
                                                        : 0;
        if (refused) {
            file.finish();
            cards->refuse(refused, text);
            return 0;
        }
        if (header.archive == DBLP::code)
            return take_price(text);
        // No type means that the columns are not known here. From the exchange the card waits; a
        // person is told by a refusal.
        const IEMType* const type = types->with(mark.columns);
        if (!type) {
            file.finish();
            waits_for_new_version = true;
            if (wish.from_exchange)
                wait(text);
            else
                cards->refuse(refusal::made_by_other_version, text);
            return 0;
        }
        CameChange came {{}, header.action, {}, {}, mark.card, text};
        came.rows = std::move(with_rows);
        const Result read = read_record(*type, came);
        if (!read.ok())
            return read;
        if (read > 0)
            came.refuse(refusal::invalid_value);
        // A code that came through the exchange is exact, so only those in a person's file are
        // searched for lost zeros. A card that is refused already is left as it came.
        if (came.refused == 0 && !wish.from_exchange && header.action != card_change::has_code) {
            give_back_zeros(archive, came.record);
            find_card_with_zeros(came);
        }
        if (came.refused == 0)
            return take(came, more);
        cards->refuse(came.refused, text, came.refused_field, came.about_refusal);
        return 0;
    }

    // Its card follows.
    Result take_row(const std::string& columns)
    {
        const archinfo& of = *getnamedarchinfo(archive);
        // Added even if the row can't be read below, so that a log or the waiting text shows the
        // whole card.
        text_of_rows += first_line + '\r' + file.whole_record() + '\r';
        const IEMType* const type = types->with(columns);
        if (!type || of.row_length == 0) {
            file.finish();
            return 0;
        }
        std::vector<std::byte>& row = rows.emplace_back(static_cast<std::size_t>(of.row_length));
        const Kt2Image image {of.row_layout, row};
        ZeroKt2Image(image);
        return IEMGetVariant(*type, file) == variant_of_rows
            ? IEMCopyTypeVariant(*type, file, image, variant_of_rows)
            : IEMSkipRecord(lines, file);
    }

    Result take_price(const std::string& text)
    {
        const std::string line(file.record());
        file.finish();
        // The line begins with the number of the list; atoi stops at the tab behind it.
        const auto list = find_record(DBLI::by_number(std::atoi(line.c_str())));
        // Somebody has the list open, so the price waits instead of being written under their
        // hands.
        if (wish.from_exchange && list && is_in_use(DBLI::code, list.id)) {
            wait(text);
            waits_for_person = true;
            return 0;
        }
        if ((cards->rights & right::modify) == 0) {
            cards->refuse(refusal::not_permitted, text);
            return 0;
        }
        const CodesOf articles = types->has_codes_of_others() ? CodesOf::other_side : CodesOf::this_side;
        cards->take(text, [&](ImportOutcome& done) { return take_list_price(line, articles, done); });
        return 0;
    }

    // A spreadsheet may have saved the file.
    void find_card_with_zeros(CameChange& came) const
    {
        const archinfo& of = *getnamedarchinfo(archive);
        const Field key = key_field(of);
        // A code that the other side is known to use is complete as it stands. Otherwise a sure
        // find replaces the code in the record, and a doubtful one is shown to the person, who
        // decides.
        const KnownCard known
            = card_with_code_there(archive, code_of(*database::find_archive(archive), came.record)) > 0
            ? KnownCard()
            : find_with_zeros(of, came.record, std::numeric_limits<std::int32_t>::max());
        if (!known.code.empty() && known.is_sure)
            stored::put_text(key.in(std::span(came.record)), known.code);
        else if (!known.code.empty())
            came.refuse(refusal::perhaps_lost_zeros, key.id, "Scheda: " + known.code + ' ' + known.name);
    }

    // Above 0: it can't be read.
    Result read_record(const IEMType& type, CameChange& came)
    {
        const archinfo& of = *getnamedarchinfo(archive);
        // The image lies over these bytes, so the record must have its full size before and
        // mustn't grow afterwards.
        came.record.resize(static_cast<std::size_t>(of.record_length));
        const Kt2Image image = LockCard(of, came.record);
        ZeroKt2Image(image);
        const int variant = variant_of(archive);
        // Archives without rows have the variant -1, and nothing is compared for them.
        if (variant > 0 && IEMGetVariant(type, file) != variant) {
            file.finish();
            return 1;
        }
        const Result read = IEMCopyTypeVariant(
            type, file, image, variant, [&](std::int32_t, const IEMColumn* column, const IEMField* cell) {
                if (!column || column->path.empty())
                    return column != nullptr;
                // Only fields that have a column are noted as given. The others keep the value
                // that the card has here.
                note_field(of, *column, came.given);
                if (!wish.from_exchange)
                    came.look_at(archive, *column, cell->text, image);
                return false;
            });
        if (!wish.from_exchange && !file.refused_characters().empty())
            came.refuse(refusal::unknown_characters);
        return read;
    }

    static void note_field(const archinfo& of, const IEMColumn& column, std::vector<Field>& given)
    {
        const auto stored = of.definition->fields;
        // The last part of a column's path is the field's id; one that the archive doesn't store
        // is left out.
        const auto field = std::ranges::find(stored, static_cast<Code>(column.path.back()), &Field::id);
        if (field != stored.end())
            given.push_back(*field);
    }

    Result take(CameChange& came, const std::string& more)
    {
        const Result taken = here->take(came, more);
        // `here` serves many cards, so its count is emptied each time. Two known cards give 1 + 1;
        // without this they would give 1 + 2.
        all.known += std::exchange(here->known, 0);
        lacks_price_list |= here->lacks_price_list;
        if (!here->renamed.empty())
            add_to_list(renamed, std::exchange(here->renamed, {}), "\n");
        if (!here->in_use.empty()) {
            wait(std::exchange(here->in_use, {}));
            waits_for_person = true;
        }
        return taken;
    }

    const CardTextWish wish;
    const std::vector<std::string> names;
    const IEMType lines;
    RecordText file;
    Result opened;
    std::optional<ChangeHeader> next;  // its card follows
    std::string first_line;
    CardRows rows;  // of the card that comes next
    std::string text_of_rows;
    Code archive = 0;
    int parts = 0;
    // The order of these three matters: members are destroyed from the last to the first, so
    // `here` goes before what it refers to.
    std::optional<TypesInFile> types;
    std::optional<CardImport> cards;
    std::optional<ChangesHere> here;
    // Filled by send_again() and emptied by take_next().
    LostCards lost;
    Outcome all;
};

}

std::unique_ptr<CardText> import_automatico(const CardTextWish& wish)
{
    return std::make_unique<ChangedCards>(wish);
}

bool begins_change(std::string_view line)
{
    // Only the form of the header is tested, not whether its action or archive is one that is
    // taken.
    return ChangeHeader::in(line).has_value();
}

}

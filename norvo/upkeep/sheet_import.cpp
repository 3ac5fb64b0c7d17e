/*
 * Brings cards from a text file into an archive, or checks or removes them, and recognises from
 * the first line what kind of file it is. `first_line_of` finds the separator and whether the
 * lines hold cards or changes. `import_changes` uses this to read the file directly or through a
 * copy with tabs, and both ways end in `import_cards`. There the reading runs under a job window,
 * totals and stock are put right after it, and only then is the person asked about replaced cards
 * and told the outcome.
 */
#include "norvo/upkeep/sheet_import.h"

#include "common/spreadsheets.h"
#include "common/transfers.h"
#include "kt4/base/text.h"
#include "kt4/files/delimited.h"
#include "norvo/cards/list_view.h"
#include "norvo/exchange/cards/arriving_cards.h"
#include "norvo/exchange/cards/card_lines.h"
#include "norvo/exchange/cards/changed_cards.h"
#include "norvo/prints/job.h"
#include "norvo/session/records.h"
#include "norvo/upkeep/arrived_stock.h"
#include "norvo/upkeep/figures_anew.h"
#include "norvo/upkeep/import_outcome.h"
#include "norvo/upkeep/replaced_cards.h"
#include "norvo/upkeep/tabulated_copy.h"

#include <algorithm>
#include <memory>
#include <optional>

namespace norvo {

static std::string name_of(const archinfo& archive, std::int32_t card)
{
    std::vector<std::byte> record(static_cast<std::size_t>(archive.record_length));
    return ZRTGetArchFromRecID(archive.code, card, record).ok() ? record_name(archive, record) : "";
}

Result import_cards(const TextImport& wish, const FileSpec& path, bool is_from_exchange,
    const FileSpec& known_as, const std::function<Result()>& begins)
{
    // Asked only for a person's own file that is to be stored, and before the job begins, so a
    // refusal leaves nothing to undo.
    if (wish.does == TextImport::Does::store && !is_from_exchange
        && !goes_on_without(unknown_columns(wish.archive->code, path)))
        return database::code::cancelled;
    const CardTextWish cards {.file = path,
        .known_as = known_as,
        .does = wish.does,
        .pass = wish.pass,
        .rights = get_permission(wish.archive->code, right::any),
        .wants_after_all = wish.pass == Writing::check ? nullptr
            : wish.does == TextImport::Does::remove    ? wants_changed_deleted
                                                       : wants_deleted_back};
    // Taken before the first card arrives, as afterwards the count would include the new ones.
    const bool was_empty = get_num_in_file(wish.archive->code) == 0;
    const MovementsThatFollow movements;
    std::optional<Job> job(std::in_place, id("IMPO"), work_in_words(wish), 0);
    if (!*job)
        return database::code::cancelled;
    // Runs once the job is granted but before the file is opened; its failure ends the import with
    // nothing read.
    if (const Result begun = begins ? begins() : Result(0); !begun.ok())
        return begun;
    const std::unique_ptr<CardText> text
        = is_from_exchange ? import_automatico(cards) : import_from_file(*wish.archive, cards);
    ResetElabWindow(static_cast<std::int32_t>(text->length()));
    const auto shows_progress = [&] {
        const CardText::Outcome now = text->outcome();
        SetElabCode(formatted("OK/ERR: %d/%d", now.imported, now.errors));
        AdjustElabWindow(static_cast<std::int32_t>(text->position()));
        return !job->stopped();
    };
    Result read;
    // The loop ends when `go_on` declines or when `take_next` gives anything but success, which
    // includes the end of the file.
    while (read.ok() && text->go_on(shows_progress))
        read = text->take_next();
    const bool was_stopped = job->stopped();
    // Called however the loop ended. Its result decides whether the corrections below are made and
    // whether replaced cards are looked for.
    Result ended = text->end();
    if (text->outcome().had_left && wish.pass == Writing::commit && ended.ok()) {
        ended = take_back_doubled_totals(wish.archive->code);
        if (ended.ok())
            ended = movements.take_out_of_stock();
        // Open figures are added up only for an archive that held nothing before, and only if both
        // steps above succeeded.
        if (ended.ok() && was_empty)
            ended = add_up_open_figures(wish.archive->code);
    }
    // The job's window is closed before the questions below. The stop had to be read from it
    // earlier for the same reason.
    job.reset();
    list_logic(wish.archive->code).reads_anew();
    std::vector<ReplacedCard> replaced;
    // Names are collected while the cards still exist, since `settle_replaced` may delete them.
    // Cards deleted since the earlier import give nothing and drop out.
    for (const FormerCard& card : ended.ok() ? text->outcome().replaced : std::vector<FormerCard>())
        if (auto one = replaced_card(*wish.archive, card, name_of(*wish.archive, card.number)))
            replaced.push_back(std::move(*one));
    const ReplacedCards settled = settle_replaced(replaced);
    if (read != refusal::only_for_spreadsheets)
        tell_outcome(text->outcome(),
            {.archive = wish.archive->code,
                .does = wish.does,
                .only_checked = wish.pass == Writing::check,
                .was_stopped = was_stopped || !ended.ok(),
                .last_line = text->outcome().last_line,
                .file = known_as.empty() ? path : known_as,
                .replaced = settled});
    // A failed end outweighs what the reading gave. The end of the file is no error and yields the
    // result of `end`; any other reading result is passed on.
    return !ended.ok() || read == file_error::end_of_file ? ended : read;
}

FirstLine first_line_of(const FileSpec& path)
{
    FirstLine first;
    const IEMType lines;
    RecordText file;
    if (!file.open(path).ok() || !file.next(lines).ok())
        return first;
    first.text = to_utf8(file.record());
    // Each separator is tried until the line makes sense. "12;Rossi" is no card with a tab, but
    // with a semicolon its first field is the number 12 with more behind it. If none fits, the
    // comma remains and both flags are false.
    for (const char separator : {'\t', ';', ','}) {
        std::string_view rest = first.text;
        const std::string kind = next_field(rest, separator);
        std::string with_tabs = first.text;
        std::ranges::replace(with_tabs, separator, '\t');
        first.is_of_changes = begins_change(with_tabs);
        first.is_of_cards
            = kind == "TYPE" || (!kind.empty() && std::ranges::all_of(kind, is_digit) && !rest.empty());
        first.separator = separator;
        if (first.is_of_cards || first.is_of_changes)
            break;
    }
    return first;
}

// A spreadsheet gives its first line, which has three columns, as many as the others.
Result import_changes(const TextImport& wish, const FileSpec& file, const FirstLine& first)
{
    if (wish.does == TextImport::Does::remove)
        return refusal::file_says_what_to_do;
    // A last column left empty shows in a closing tab, as in a short first line filled up to the
    // width of the others. Such a file goes through the copy even though its separator is right.
    if (first.separator == '\t' && !first.text.ends_with('\t'))
        return import_cards(wish, file, true);
    // The copy must outlive the import, which reads from its path. The person's own file is passed
    // along as well, so that the outcome names that one.
    TabulatedCopy copy;
    const Result written = copy.write(file, first.separator, TabulatedCopy::Quotes::fall_away);
    return written.ok() ? import_cards(wish, copy.path, true, file) : written;
}

}

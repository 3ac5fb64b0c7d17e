#include "norvo/upkeep/archive_import.h"

#include "common/errors.h"
#include "common/fields.h"
#include "common/transfers.h"
#include "common/upgrades.h"
#include "common/upkeep.h"
#include "kt4/base/text.h"
#include "kt4/platform/desktop.h"
#include "norvo/exchange/cards/arriving_cards.h"
#include "norvo/exchange/cards/card_lines.h"
#include "norvo/exchange/cards/changed_cards.h"
#include "norvo/exchange/schedule.h"
#include "norvo/prints/job.h"
#include "norvo/session/alerts.h"
#include "norvo/session/columns.h"
#include "norvo/upkeep/price_text.h"

#include <algorithm>
#include <array>
#include <fstream>
#include <memory>
#include <optional>
#include <ranges>

namespace norvo {

namespace {

struct Ending {
    TextImport::Does does = TextImport::Does::store;
    bool only_checked = false;
    bool was_stopped = false;
    int last_line = 0;  // that was read; 0: cards are known when they come again
    bool is_cut = false;
    std::string file = {};
    ImportedBy by = ImportedBy::person;
};

}

static std::string names_of(const std::vector<FileSpec>& files)
{
    std::string names;
    for (const FileSpec& file : files)
        names += (names.empty() ? "" : ", ") + FAGetFileName(file);
    return names;
}

static std::string counts_in_words(const CardText::Outcome& cards, const Ending& ending)
{
    const bool removes = ending.does == TextImport::Does::remove;
    if (!removes && !ending.only_checked)
        return formatted(
            "Schede importate: %d, Errori: %d, Warning: %d", cards.imported, cards.errors, cards.warnings);
    return MGetString(!ending.only_checked ? text_id::TXGO
            : removes                      ? text_id::TXCG
                                           : text_id::TXCI,
        {std::to_string(cards.imported), std::to_string(cards.errors), std::to_string(cards.warnings)});
}

static void tell_outcome(const CardText::Outcome& cards, const Ending& ending)
{
    if (ending.by == ImportedBy::program) {
        if (cards.errors > 0)
            tell_refused(cards.errors, cards.error_logs);
        return;
    }
    std::string outcome = counts_in_words(cards, ending);
    const auto add = [&](const std::string& more) { outcome += "\n\n" + more; };
    if (cards.marked > 0)
        add(MGetString(text_id::TXMA, {std::to_string(cards.marked)}));
    if (cards.known > 0)
        add(MGetString(text_id::TXUN, {std::to_string(cards.known)}));
    if (cards.made_by_others > 0)
        add(MGetString(text_id::TXMB, {std::to_string(cards.made_by_others)}));
    if (ending.only_checked)
        add(MGetString(text_id::TXCK));
    if (ending.was_stopped)
        add(ending.last_line > 0 && !ending.only_checked
                ? MGetString(text_id::TXSL, {std::to_string(ending.last_line)})
                : MGetString(text_id::TXST));
    if (ending.is_cut)
        add(MGetString(text_id::TXCU));
    if (cards.damaged_line > 0)
        add(MGetString(text_id::XQCD, {std::to_string(cards.damaged_line), ending.file}));
    if (cards.warnings > 0)
        add(MGetString(text_id::TXWA, {names_of(cards.warning_logs)}));
    if (cards.errors == 0)
        return say_outcome(outcome);
    add(MGetString(text_id::TXER, {names_of(cards.error_logs)}));
    if (agreed(outcome, "&Apri il file", "C&hiudi"))
        for (const FileSpec& log : cards.error_logs)
            if (!platform::open_document(log))
                platform::beep();
}

// What somebody has typed under a name that he has spelt otherwise would stay out without a word.
static bool goes_on_without(std::vector<std::string> columns)
{
    constexpr std::size_t told = 12;
    std::ranges::sort(columns);
    columns.erase(std::ranges::unique(columns).begin(), columns.end());
    std::string names;
    for (const std::string& column : columns | std::views::take(told))
        names += (names.empty() ? "" : ", ") + column;
    if (columns.size() > told)
        names += "…";
    return columns.empty() || agreed(MGetString(text_id::TXNC, {names}), "&Importa le altre");
}

namespace {

class Import {
public:
    Import(const TextImport& wish, const FileSpec& path)
        : wish(wish)
        , path(path)
        , fields(wish.fields)
        , cards(*wish.archive, path, wish.pass)
        , record(static_cast<std::size_t>(wish.archive->record_length))
    {
        cards.rights = get_permission(wish.archive->code, right::any);
    }

    Result run()
    {
        if (const Result opened = file.open(path); !opened.ok())
            return opened;
        if (const Result known = has_cards() ? cards.leave_new_cards() : Result(0); !known.ok())
            return known;
        Result read = read_names();
        file.is_whole = [this](std::string_view line) {
            return std::ranges::count(line, type.separator) + 1 >= std::ssize(fields);
        };
        if (wish.does == TextImport::Does::store && wish.by == ImportedBy::person
            && !goes_on_without(unknown))
            return database::code::cancelled;
        std::optional<Job> job(std::in_place, id("IMPO"),
            MGetString(text_id::TXIM, {wish.archive->definition->name}),
            static_cast<std::int32_t>(file.length()));
        if (!*job)
            return database::code::cancelled;
        while (read.ok() && cards.go_on([&] { return shows_progress(*job); }))
            read = take_next();
        const bool was_stopped = job->stopped();
        const Result ended = cards.end();
        job.reset();
        tell_outcome({cards.imported, cards.unchanged, cards.errors, cards.warnings, 0, {cards.error_log()},
                         {cards.warning_log()}, cards.marked},
            {.does = wish.does,
                .only_checked = wish.pass == Writing::check,
                .was_stopped = was_stopped,
                .last_line = file.number(),
                .is_cut = file.is_cut(),
                .by = wish.by});
        return !ended.ok() || read == file_error::end_of_file ? ended : Result(std::min(read.code, 0));
    }

private:
    bool has_cards() const { return wish.archive->code != DBLP::code; }  // prices of lists are none

    bool shows_progress(const Job& job) const
    {
        SetElabCode(formatted("OK/ERR: %d/%d", cards.imported, cards.errors));
        AdjustElabWindow(static_cast<std::int32_t>(file.position()));
        return !job.stopped();
    }

    // A line of names is no card. It says which columns there are, and in which order.
    Result read_names()
    {
        type = create_iemspec(fields);
        const Result found = file.next(type);
        if (!found.ok())
            return found;
        const std::string line = to_utf8(file.record());
        const char separator = line.find('\t') == line.npos && line.find(';') != line.npos ? ';' : '\t';
        type = create_iemspec(fields, separator);
        if (auto named = named_fields(*wish.archive, line, separator)) {
            fields = std::move(*named);
            for (const IndexColumn& field : fields)
                if (steps_of(field).empty() && !field.title.empty())
                    unknown.push_back(field.title);
            type = create_iemspec(fields, separator);
            cards.heading = line;
            file.finish();
        } else {
            cards.heading = names_line(*wish.archive, fields, separator);
            return file.open(path);  // that line is a card
        }
        return 0;
    }

    Result take_next()
    {
        const Kt2Image image = LockCard(*wish.archive, record);
        std::ranges::fill(record, std::byte {});
        ZeroKt2Image(image);
        std::vector<Field> given;
        Code too_long = 0;
        const Result read = IEMCopyType(
            type, file, image, [&](std::int32_t, const IEMColumn* column, const IEMField* text) {
                if (column && column->path.empty())
                    return 1;
                const Field* const known = column ? field_of(*column) : nullptr;
                if (!known)
                    return 0;
                given.push_back(*known);
                if (known->type == item_type::text && is_too_long(text->text, known->length)) {
                    if (!has_cards() || names_card(wish.archive->code, known->offset))
                        too_long = known->id;
                    else
                        cards.warn(warning::text_was_cut, known->id);
                }
                const std::int32_t entry
                    = is_place_in_list(*known) ? cards.named_entry(known->id, text->text) : 0;
                if (entry > 0)
                    stored::put_number(known->in(std::span(record)), entry);
                return entry > 0 ? 1 : 0;
            });
        if (read < 0)
            return read;
        const std::string text = file.whole_record();
        if (file.has_no_end())
            cards.warn(warning::last_line_without_end);
        if (read > 0)
            refuse_value(fields[static_cast<std::size_t>(read.code) - 1], text);
        else if (!file.refused_characters().empty())
            cards.refuse(refusal::unknown_characters, text);
        else if (too_long)
            cards.refuse(refusal::code_too_long, text, too_long);
        else if (!has_cards())
            cards.take(text, [this](ImportOutcome& done) { return take_price(done); });
        else if (wish.does == TextImport::Does::remove)
            cards.remove(record, text);
        else
            cards.take(record, given, text);
        return 0;
    }

    // Says how the value is to be written.
    void refuse_value(const IndexColumn& field, std::string_view text)
    {
        const auto type = field.item.type;
        cards.refuse(type == item_type::fixed || shows_amount(field) ? refusal::amount_needed
                : type == item_type::date                            ? refusal::no_such_date
                : type == item_type::time                            ? refusal::no_such_hour
                                                                     : refusal::invalid_value,
            text, field.item.id);
    }

    Result take_price(ImportOutcome& done) const
    {
        if (wish.does == TextImport::Does::remove) {
            done = ImportOutcome::deleted;
            return remove_price(record);
        }
        return store_price(record, done);
    }

    const Field* field_of(const IEMColumn& column) const
    {
        const auto stored = wish.archive->definition->fields;
        const auto field = std::ranges::find(stored, static_cast<Code>(column.path.back()), &Field::id);
        return field == stored.end() ? nullptr : &*field;
    }

    const TextImport& wish;
    const FileSpec& path;
    TextFields fields;
    std::vector<std::string> unknown;  // columns that the file has beside them
    CardImport cards;
    RecordText file;
    IEMType type;
    std::vector<std::byte> record;
};

}

// Several lines a card, or changes of any archive that another installation has sent.
static Result import_cards(const TextImport& wish, const FileSpec& path)
{
    const bool is_from_exchange = has_changed_cards(path);
    if (wish.does == TextImport::Does::store && !is_from_exchange
        && !goes_on_without(unknown_columns(wish.archive->code, path)))
        return database::code::cancelled;
    const CardTextWish cards {.file = path,
        .does
        = wish.does == TextImport::Does::remove ? CardTextWish::Does::remove : CardTextWish::Does::store,
        .pass = wish.pass,
        .rights = get_permission(wish.archive->code, right::any)};
    const std::unique_ptr<CardText> text
        = is_from_exchange ? import_automatico(cards) : import_from_file(*wish.archive, cards);
    std::optional<Job> job(std::in_place, id("IMPO"),
        MGetString(text_id::TXIM, {wish.archive->definition->name}),
        static_cast<std::int32_t>(text->length()));
    if (!*job)
        return database::code::cancelled;
    const auto shows_progress = [&] {
        const CardText::Outcome now = text->outcome();
        SetElabCode(formatted("OK/ERR: %d/%d", now.imported, now.errors));
        AdjustElabWindow(static_cast<std::int32_t>(text->position()));
        return !job->stopped();
    };
    Result read;
    while (read.ok() && text->go_on(shows_progress))
        read = text->take_next();
    const bool was_stopped = job->stopped();
    const Result ended = text->end();
    job.reset();
    if (read != refusal::only_for_spreadsheets)
        tell_outcome(text->outcome(),
            {.does = wish.does,
                .only_checked = wish.pass == Writing::check,
                .was_stopped = was_stopped,
                .file = FAGetFileName(path)});
    return !ended.ok() || read == file_error::end_of_file ? ended : read;
}

// As some spreadsheets save "Unicode text": two bytes say so, and in which order the others come.
static bool is_utf16(const FileSpec& path)
{
    std::array<char, 2> first {};
    std::ifstream(path, std::ios::binary).read(first.data(), first.size());
    const std::string_view mark(first.data(), first.size());
    return mark == "\xFF\xFE" || mark == "\xFE\xFF";
}

Result do_import(const TextImport& wish, const FileSpec& file)
{
    if (is_utf16(file))
        return refusal::text_is_utf16;
    return has_lines_of_rows(*wish.archive) || has_changed_cards(file) ? import_cards(wish, file)
                                                                       : Import(wish, file).run();
}

Result import_balance_sheet_items(const FileSpec& file, ImportedBy by)
{
    const archinfo& items = *getnamedarchinfo(id("TBXE"));
    const Result read = do_import({.archive = &items, .fields = all_text_fields(items), .by = by}, file);
    if (by == ImportedBy::program && !read.ok())
        tell_at_desk(MGetString(text_id::UGCE) + "\n\n" + failure_in_words(read));
    return read;
}

}

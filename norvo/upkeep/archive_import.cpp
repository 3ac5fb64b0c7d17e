#include "norvo/upkeep/archive_import.h"

#include "common/arrivals.h"
#include "common/errors.h"
#include "common/fields.h"
#include "common/spreadsheets.h"
#include "common/transfers.h"
#include "common/upgrades.h"
#include "common/upkeep.h"
#include "database/archive.h"
#include "kt4/base/text.h"
#include "kt4/base/typed_amount.h"
#include "kt4/files/delimited.h"
#include "kt4/files/replace.h"
#include "norvo/accounting/reasons.h"
#include "norvo/exchange/cards/arriving_cards.h"
#include "norvo/exchange/cards/card_lines.h"
#include "norvo/exchange/cards/changed_cards.h"
#include "norvo/exchange/cards/known_cards.h"
#include "norvo/exchange/schedule.h"
#include "norvo/prints/job.h"
#include "norvo/session/alerts.h"
#include "norvo/session/columns.h"
#include "norvo/session/company_records.h"
#include "norvo/trade/nations.h"
#include "norvo/trade/table_values.h"
#include "norvo/upkeep/bill_text.h"
#include "norvo/upkeep/given_fields.h"
#include "norvo/upkeep/open_item_text.h"
#include "norvo/upkeep/opening_stock_text.h"
#include "norvo/upkeep/party_text.h"
#include "norvo/upkeep/price_text.h"
#include "records/DBCF.h"
#include "records/DBEF.h"
#include "records/DBMG.h"
#include "records/DBMV.h"
#include "records/DBPA.h"
#include "records/DBPE.h"
#include "records/DBRM.h"
#include "records/TBAI.h"
#include "records/TBSC.h"
#include "records/TBVA.h"
#include "records/TBXF.h"
#include "rules/row_values.h"
#include "rules/vat_number.h"

#include <algorithm>
#include <array>
#include <cerrno>
#include <cstdlib>
#include <filesystem>
#include <fstream>
#include <functional>
#include <map>
#include <memory>
#include <optional>
#include <ranges>
#include <set>

namespace norvo {

namespace {

struct Ending {
    Code archive = 0;
    TextImport::Does does = TextImport::Does::store;
    bool only_checked = false;
    bool was_stopped = false;
    int last_line = 0;  // that was read; 0: cards are known when they come again
    bool is_cut = false;
    FileSpec file = {};
    ImportedBy by = ImportedBy::person;
    int opened_articles = 0;  // that have their first stock now
};

}

static std::string work_in_words(const TextImport& wish)
{
    const Code words = wish.pass == Writing::check ? text_id::TXRK
        : wish.does == TextImport::Does::remove    ? text_id::TXRI
                                                   : text_id::TXIM;
    return MGetString(words, {wish.archive->definition->name});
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
        note_import(ending.archive, cards.imported, cards.errors, cards.warnings);
        if (cards.errors > 0)
            tell_refused(cards.errors, cards.error_logs);
        return;
    }
    std::string outcome = counts_in_words(cards, ending);
    const auto add = [&](const std::string& more) { outcome += "\n\n" + more; };
    if (ending.opened_articles > 0)
        add(MGetString(text_id::TXOS, {std::to_string(ending.opened_articles)}));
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
        add(MGetString(text_id::XQCD, {std::to_string(cards.damaged_line), FAGetFileName(ending.file)}));
    const bool lacks_log = (cards.warnings > 0 && names_of(cards.warning_logs).empty())
        || (cards.errors > 0 && names_of(cards.error_logs).empty());
    if (lacks_log)
        add(MGetString(text_id::TXNL));
    const auto add_logs = [&](const std::vector<FileSpec>& logs, Code beside, Code elsewhere) {
        if (names_of(logs).empty())
            return;
        const bool is_beside = FAResolveFileSpec(logs.front()) == FAResolveFileSpec(ending.file);
        add(is_beside ? MGetString(beside, {names_of(logs)}) : MGetString(elsewhere, {logs.front()}));
    };
    if (cards.warnings > 0)
        add_logs(cards.warning_logs, text_id::TXWA, text_id::TXWE);
    if (cards.errors == 0 || names_of(cards.error_logs).empty())
        return say_outcome(outcome);
    add_logs(cards.error_logs, text_id::TXER, text_id::TXEE);
    tell_with_logs(outcome, cards.error_logs);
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

struct Refused {
    std::int32_t reason = 0;
    Code field = 0;
    std::string about = {};
};

// What a line has.
struct Line {
    std::vector<Field> given;
    std::vector<Field> empty;  // of them
    Refused wrong;
    bool has_text = false;
    bool is_behind_titles = false;  // some of it
    std::vector<std::pair<Field, std::string>> vat_numbers;
    std::vector<std::pair<Field, std::string>> named_cards;
    std::vector<std::pair<Field, std::string>> shortened;  // by a spreadsheet
    std::vector<Field> postcodes;
    std::int32_t nation = 0;  // that the code of its country belongs to
    std::string iban = {};    // of its account
    std::string long_name = {};
};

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
        cards.is_foreign_number = is_foreign_vat_number;
        cards.took_zeros = [this](const Field& column) { return took_zeros(column); };
    }

    Result run()
    {
        if (const Result opened = file.open(path); !opened.ok())
            return opened;
        if (const Result known = has_cards() ? cards.leave_new_cards() : Result(0); !known.ok())
            return known;
        Result read = read_names();
        if (read == database::code::cancelled || read == refusal::separator_unknown)
            return read;
        file.is_whole = [this](std::string_view line) {
            return std::ranges::count(line, type.separator) + 1 >= std::ssize(fields);
        };
        if (wish.does == TextImport::Does::store && wish.by == ImportedBy::person
            && !goes_on_without(unknown))
            return database::code::cancelled;
        if (has_cards())
            learn_columns();
        learn_numbers();
        if (wish.archive->code == DBPA::code && has_column(DBPA::document.id))
            find_documents_in_parts();
        if (wish.by == ImportedBy::person && wish.does == TextImport::Does::store && !goes_on_rounding())
            return database::code::cancelled;
        std::optional<Job> job(
            std::in_place, id("IMPO"), work_in_words(wish), static_cast<std::int32_t>(file.length()));
        if (!*job)
            return database::code::cancelled;
        while (read.ok() && cards.go_on([&] { return shows_progress(*job); }))
            read = take_next();
        const bool was_stopped = job->stopped();
        if (!goes_on_without_values())
            return database::code::cancelled;
        stock.store(cards, wish.pass);
        const Result ended = cards.end();
        job.reset();
        tell_outcome({cards.imported, cards.unchanged - stock_lines, cards.errors, cards.warnings, 0,
                         {cards.error_log()}, {cards.warning_log()}, cards.marked},
            {.archive = wish.archive->code,
                .does = wish.does,
                .only_checked = wish.pass == Writing::check,
                .was_stopped = was_stopped,
                .last_line = file.number(),
                .is_cut = file.is_cut(),
                .file = path,
                .by = wish.by,
                .opened_articles = stock.articles()});
        return !ended.ok() || read == file_error::end_of_file ? ended : Result(std::min(read.code, 0));
    }

private:
    // Prices of lists are none, nor is what lies on the shelves.
    bool has_cards() const { return wish.archive->code != DBLP::code && !has_stock(); }
    bool has_stock() const { return wish.archive->code == opening_stock().code; }

    bool shows_progress(const Job& job) const
    {
        SetElabCode(formatted("OK/ERR: %d/%d", cards.imported, cards.errors));
        AdjustElabWindow(static_cast<std::int32_t>(file.position()));
        return !job.stopped();
    }

    // Titles that nobody knows would become a card, and all columns go by the archive's own order. Who has
    // chosen that order knows it.
    bool agrees_without_names(const std::string& line) const
    {
        const auto same
            = [](const IndexColumn& one, const IndexColumn& other) { return one.item.id == other.item.id; };
        if (fields.size() < 2 || !std::ranges::equal(fields, all_text_fields(*wish.archive), same))
            return true;
        constexpr std::size_t told = 5;
        std::string columns;
        for (const IndexColumn& field : fields | std::views::take(told))
            columns += field.title + ", ";
        constexpr std::size_t longest = 100;
        const bool is_long = line.size() > longest;
        return agreed(
            MGetString(text_id::XQNT,
                {to_utf8(from_utf8(line).substr(0, longest)) + (is_long ? "…" : ""), columns + "…"}),
            "&Importa così");
    }

    // A line of names is no card. It says which columns there are, in which order, and what parts them.
    Result read_names()
    {
        type = create_iemspec(fields);
        Result found = file.next(type);
        const bool names_separator = found.ok() && file.record().starts_with("sep=");  // to one spreadsheet
        if (names_separator)
            found = file.next(type);
        if (!found.ok())
            return found;
        const std::string line = to_utf8(file.record());
        const auto has = [&](char separator) { return line.find(separator) != line.npos; };
        char separator = !has('\t') && has(';') ? ';' : '\t';
        auto named = named_fields(*wish.archive, line, separator);
        if (!named && has(',')) {
            named = named_fields(*wish.archive, line, ',');
            if (named)
                separator = ',';
            else if (!has(separator) && fields.size() > 1)
                return refusal::separator_unknown;
        }
        type = create_iemspec(fields, separator);
        has_titles = named.has_value();
        has_ids = line.find(before_title) != line.npos;
        if (named) {
            fields = std::move(*named);
            if (wish.archive->code == DBPA::code)
                leave_own_number();
            for (const IndexColumn& field : fields)
                if (steps_of(field).empty() && !field.title.empty())
                    unknown.push_back(field.title);
            type = create_iemspec(fields, separator);
            lacks_code = wish.archive->code == DBCF::code && !has_column(DBCF::CFCD.id);
            cards.heading = lacks_code ? "Codice" + std::string(1, separator) + line : line;
            file.finish();
        } else if (wish.by == ImportedBy::person && !agrees_without_names(line)) {
            return database::code::cancelled;
        } else {
            cards.heading = names_line(*wish.archive, fields, separator);
            found = file.open(path);  // that line is a card
            if (found.ok() && names_separator)
                found = file.next(type);
            file.finish();
            return found;
        }
        return 0;
    }

    // It is given here; another program's would be that of another item.
    void leave_own_number()
    {
        for (IndexColumn& field : fields)
            if (field.item.id == DBPA::number.id)
                field = {.title = field.title};
    }

    bool has_column(Code id) const
    {
        return std::ranges::any_of(fields, [id](const IndexColumn& field) { return field.item.id == id; });
    }

    // An exported archive has nearly all of them.
    void learn_columns()
    {
        const auto local = database::find_archive(wish.archive->code)->local;
        int all = 0;
        int named = 0;
        cards.has_all_figures = true;
        for (const IndexColumn& field : all_text_fields(*wish.archive)) {
            const bool is_here = has_column(field.item.id);
            if (std::ranges::count(local, field.item.id, &Field::id) > 0) {
                cards.has_all_figures &= is_here;
            } else {
                ++all;
                named += is_here;
            }
        }
        is_exported = 2 * named > all;
    }

    // Before anything is taken: `visit` gets each cell in a column that `concerns` it.
    template <class Visit> void each_cell(bool (*concerns)(const IndexColumn&), const Visit& visit) const
    {
        RecordText all;
        if (std::ranges::none_of(fields, concerns) || !all.open(path).ok())
            return;  // nothing to learn, or as the import will find out
        all.is_whole = file.is_whole;
        IEMField cell;
        while (all.next(type).ok())
            for (const IndexColumn& field : fields) {
                if (!all.next_field(cell))
                    break;
                if (concerns(field))
                    visit(field, cell.text, all);
            }
    }

    template <class Visit> void each_number(const Visit& visit) const
    {
        each_cell(
            [](const IndexColumn& field) {
                return field.item.type == item_type::fixed || shows_amount(field);
            },
            [&](const IndexColumn& field, std::string_view text, const RecordText&) { visit(field, text); });
    }

    // Read when a card first differs from its line in zeros alone.
    bool took_zeros(const Field& column)
    {
        if (!zeros) {
            zeros.emplace();
            each_cell([](const IndexColumn& field) { return field.item.type == item_type::text; },
                [&](const IndexColumn& field, std::string_view text, const RecordText&) {
                    zeros->note(field.item.id, text);
                });
        }
        return zeros->took_a_person(column.id, file.number());
    }

    void learn_numbers()
    {
        each_number([this](const IndexColumn&, std::string_view text) { type.decimals.learn(text); });
    }

    // Lists of what is due have a line for each instalment. The first alone would be half of what is owed.
    void find_documents_in_parts()
    {
        struct Part {
            std::string document;
            std::string text;
        };
        std::map<int, Part> lines;
        each_cell(
            [](const IndexColumn& field) {
                const Code id = field.item.id;
                return id == DBPA::party.id || id == DBPA::document.id || id == DBPA::document_date.id
                    || id == DBPA::reason.id;
            },
            [&](const IndexColumn& field, std::string_view text, const RecordText& all) {
                Part& part = lines[all.number()];
                const bool has_no_number = field.item.id == DBPA::document.id && text.empty();
                part.document += has_no_number ? std::to_string(all.number()) : std::string(text);
                part.document += '\t';
                part.text = all.record();
            });
        std::map<std::string, std::set<std::string>> documents;
        for (const auto& [number, part] : lines)
            documents[part.document].insert(part.text);
        for (const auto& [number, part] : lines)
            if (documents[part.document].size() > 1)
                lines_of_parts.insert(number);
    }

    // A screw costs 0,0245: to the cent it would be a fifth cheaper, and one for 0,004 would be a present.
    bool goes_on_rounding()
    {
        std::map<Code, int> kept;
        for (const IndexColumn& field : fields)
            if (shows_amount(field))
                kept[field.item.id] = kept_decimals(field.item.type, field.shown, field.item.length);
        std::set<std::string> titles;
        std::string example;
        std::string rounded;
        each_number([&](const IndexColumn& field, std::string_view text) {
            const auto known = kept.find(field.item.id);
            if (known == kept.end() || decimals_in(text, type.decimals) <= known->second)
                return;
            titles.insert(field.title);
            if (example.empty()) {
                example = to_utf8(trim(text));
                rounded = rules::Dec::typed(text).at(known->second).text();
            }
        });
        std::string columns;
        for (const std::string& title : titles)
            columns += (columns.empty() ? "" : ", ") + title;
        return titles.empty()
            || agreed(MGetString(text_id::TXDC, {columns, example, rounded}), "&Importa arrotondando");
    }

    // Once it is stored the list with its costs is refused, and each would have to be typed.
    bool goes_on_without_values() const
    {
        return wish.pass == Writing::check || !stock.is_worth_nothing()
            || agreed(MGetString(text_id::TXNV), "&Importa a zero");
    }

    // Behind the last title: a text with the separator in it has moved the others.
    bool has_more_cells()
    {
        IEMField cell;
        while (has_titles && !came.is_behind_titles && file.next_field(cell))
            came.is_behind_titles = !cell.text.empty();
        return has_titles && came.is_behind_titles;
    }

    // The cells of the line that has been read, as they stand there.
    void look_again(const std::function<void(Code field, std::string_view text)>& look)
    {
        IEMField cell;
        file.again();
        for (const IndexColumn& field : fields) {
            if (!file.next_field(cell))
                break;
            look(field.item.id, cell.text);
        }
        file.finish();
    }

    // Its totals: they name no article, and no quantity that could be lost.
    bool is_below_list()
    {
        bool is_below = true;
        look_again([&](Code id, std::string_view text) {
            is_below &= (id != DBRM::article.id && id != DBRM::quantity.id) || trim(text).empty();
        });
        return is_below;
    }

    // "Totale 153 schede" is no customer: such a line has figures at most beside that word, and names nobody.
    bool is_count_of_parties()
    {
        const RecordView<DBCF::Stored> party(record);
        if (wish.archive->code != DBCF::code || !party.blank(DBCF::CFCD) || !party.blank(DBCF::CFPI)
            || !party.blank(DBCF::CFcf))
            return false;
        const std::string name = folded(party.characters(DBCF::CFDE));
        const std::string_view word = std::string_view(name).substr(0, name.find_first_of(" :"));
        if (word != "TOTALE" && word != "TOTALI")
            return false;
        bool has_figure = name == word;
        bool has_text = false;
        look_again([&](Code id, std::string_view text) {
            has_figure |= std::ranges::any_of(text, is_digit);
            has_text |= id != DBCF::CFDE.id && std::ranges::any_of(text, kt2isalpha);
        });
        return has_figure && !has_text;
    }

    bool is_tick(const Field& field) const
    {
        return has_cards() && is_place_in_list(field) && cards.named_entry(field.id, "si") > 0;
    }

    // 1: it stands in the record, or has no place there.
    std::int32_t take_cell(std::int32_t number, const IEMColumn& column, std::string_view text)
    {
        came.has_text |= !text.empty();
        if (column.path.empty()) {
            const auto behind = fields.begin() + number - 1;
            came.is_behind_titles |= !text.empty()
                && std::ranges::all_of(behind, fields.end(),
                    [](const IndexColumn& field) { return steps_of(field).empty() && field.title.empty(); });
            return 1;
        }
        const Field* const known = field_of(column);
        if (!known)
            return 0;
        if (wish.does == TextImport::Does::remove && !is_in_key(*known)) {
            if (has_cards() && known == name_field(*wish.archive))
                stored::put_text(known->in(std::span(record)), to_utf8(text));
            return 1;  // whatever else it says, the same card goes
        }
        if (text.empty() && is_tick(*known))
            return 1;  // neither yes nor no: it stays
        came.given.push_back(*known);
        if (text.empty())
            came.empty.push_back(*known);
        if (fields[static_cast<std::size_t>(number) - 1].title == "CAP")
            came.postcodes.push_back(*known);
        if (known->type == item_type::text)
            return take_text(*known, text, came.wrong);
        std::int32_t entry = is_place_in_list(*known) ? cards.named_entry(known->id, text) : 0;
        if (entry == 0 && has_cards())
            entry = take_country(*known, text);
        if (entry > 0)
            stored::put_number(known->in(std::span(record)), entry);
        return entry > 0 ? 1 : 0;
    }

    bool is_in_key(const Field& field) const
    {
        if (wish.archive->code == DBLP::code)
            return field.id == DBLP::price_list.id || field.id == DBLP::article.id;
        const database::Key& key = database::key_of(*database::find_archive(wish.archive->code), 1);
        if (key.repeats)
            return true;  // all that a card has tells it from its equals
        return std::ranges::any_of(key.segments, [&](const database::Segment& part) {
            return part.offset < field.offset + field.length && field.offset < part.offset + part.length;
        });
    }

    // The place in the field's own list of a country as the world spells it; 0: it is none.
    std::int32_t take_country(const Field& field, std::string_view text)
    {
        const bool is_nation = field.id == DBCF::CFNA.id || field.id == DBMG::origin_country.id;
        constexpr std::size_t letters = 2;
        const bool is_code
            = (field.id == DBCF::CFCI.id || field.id == DBPE::PECI.id) && trim(text).size() == letters;
        const std::int32_t nation = is_nation || is_code ? nation_called(text) : 0;
        if (nation == 0 || is_nation)
            return nation;
        came.nation = nation;
        return iso_place(nation);
    }

    // The list of codes has one place for all countries outside the Union: the papers need the name.
    void complete_nation()
    {
        RecordRef<DBCF::Stored> party {std::span(record)};
        if (came.nation == 0 || party[DBCF::CFCI] != outside_union || !party.blank(DBCF::CFNA))
            return;
        party.set(DBCF::CFNA, came.nation);
        forget_as_empty({DBCF::CFNA});
        add_once(came.given, DBCF::CFNA);
    }

    void complete_name()
    {
        if (came.long_name.empty())
            return;
        if (const std::int32_t answer
            = take_long_name(RecordRef<DBCF::Stored>(record), came.long_name, came.given))
            cards.warn(answer, DBCF::CFDE.id);
        if (!RecordView<DBCF::Stored>(record).blank(DBCF::CFDX))
            forget_as_empty({DBCF::CFDX});
    }

    void complete_account()
    {
        if (came.iban.empty())
            return;
        std::erase_if(came.given, [](const Field& field) { return field.id == DBCF::CFCC.id; });
        if (const std::int32_t answer
            = take_iban(RecordRef<DBCF::Stored>(record), came.iban, wish.pass, came.given))
            return cards.warn(answer, DBCF::CFCC.id);
        forget_as_empty({DBCF::CFCB, DBCF::CFIC, DBCF::CFII, DBCF::CFCC});
    }

    // A list of changes may leave the country out, which the stored card has.
    std::string country_of(Code number) const
    {
        if (number == DBCF::CFPI.id) {
            const RecordView<DBCF::Stored> party(record);
            const auto known = find_record(DBCF::by_code(to_capitals(party[DBCF::CFCD])));
            if (known && party[DBCF::CFCI] == 0 && party[DBCF::CFNA] == 0)
                return country_letters(number, known.bytes());
        }
        if (number == DBPE::PEPI.id) {
            const RecordView<DBPE::Stored> payee(record);
            const auto known = find_record(DBPE::by_code(to_capitals(payee[DBPE::PECD])));
            if (known && payee[DBPE::PECI] == 0)
                return country_letters(number, known.bytes());
        }
        return country_letters(number, record);
    }

    // So is whoever names no country, neither in his line nor in his card.
    bool is_italian() const
    {
        if (wish.archive->code == DBPE::code) {
            const std::string country = country_of(DBPE::PEPI.id);
            return country.empty() || country == "IT";
        }
        if (wish.archive->code != DBCF::code)
            return true;
        const auto names_none
            = [](const auto& party) { return party[DBCF::CFCI] == 0 && party[DBCF::CFNA] == 0; };
        const RecordView<DBCF::Stored> party(record);
        const auto known = find_record(DBCF::by_code(to_capitals(party[DBCF::CFCD])));
        return (names_none(party) && names_none(known)) || country_of(DBCF::CFPI.id) == "IT";
    }

    // A new card's country is Italy unless the line says otherwise; so are the provinces whose postcodes
    // begin so.
    void complete_postcodes()
    {
        for (const Field& field : came.postcodes) {
            const auto province = wish.archive->code == DBCF::code
                ? field_at(static_cast<std::size_t>(field.offset) + field.length)
                : nullptr;
            const std::string whole = postcode_with_zeros(stored::text(field.in(ConstBytes(record))),
                province ? stored::text(province->in(ConstBytes(record))) : "");
            if (!whole.empty() && is_italian())
                stored::put_text(field.in(std::span(record)), whole);
        }
    }

    // "DE811907980" where another column says "DE". What this program has exported stays as it was.
    void take_countries_off()
    {
        for (const auto& [field, text] : came.vat_numbers) {
            const std::string country = country_of(field.id);
            const std::string_view typed = text;
            if (const std::string whole = vat_number_with_zeros(text); !whole.empty() && is_italian()) {
                stored::put_text(field.in(std::span(record)), whole);
                continue;
            }
            const bool has_country
                = !is_exported && !country.empty() && strnicmp(typed, country, country.size()) == 0;
            const std::string_view number = has_country ? trim(typed.substr(country.size())) : typed;
            if (is_too_long(number, field.length))
                came.wrong = {refusal::vat_number_too_long, field.id};
            else if (has_country)
                stored::put_text(field.in(std::span(record)), number);
        }
    }

    // Which customers or suppliers a field means.
    char letter_of(const Field& field) const
    {
        const auto shown
            = std::ranges::find(fields, field.id, [](const IndexColumn& one) { return one.item.id; });
        const std::string_view title = shown == fields.end() ? std::string_view() : shown->title;
        if (title == "Cliente")
            return 'C';
        if (title.starts_with("Fornitore") || title.starts_with("Produttore"))
            return 'F';
        Reason reason;
        const bool has_reason = wish.archive->code == DBPA::code
            && ReadCausCont(to_capitals(RecordView<DBPA::Stored>(record)[DBPA::reason]), &reason) != 0;
        return !has_reason ? 0 : is_purchase(reason) ? 'F' : 'C';
    }

    // By what lists call them; the record gets their codes.
    void find_named_cards()
    {
        for (auto& [field, text] : came.named_cards) {
            const std::string typed = text;
            if (const std::int32_t refused
                = find_named_card(wish.archive->code, field, letter_of(field), text))
                came.wrong = {refused, field.id, text == typed ? "" : "Schede: " + text};
            else if (text != typed)
                stored::put_text(field.in(std::span(record)), text);
        }
    }

    Result take_next()
    {
        const Kt2Image image = LockCard(*wish.archive, record);
        std::ranges::fill(record, std::byte {});
        ZeroKt2Image(image);
        came = {};
        const Result read = IEMCopyType(
            type, file, image, [this](std::int32_t number, const IEMColumn* column, const IEMField* cell) {
                return cell ? take_cell(number, *column, cell->text) : 0;
            });
        if (read < 0)
            return read;
        take_countries_off();
        complete_postcodes();
        find_named_cards();
        find_shortened_numbers();
        const bool has_more = has_more_cells();
        if ((!came.has_text && !has_more) || (has_stock() && is_below_list()) || is_count_of_parties())
            return 0;
        const std::string text
            = lacks_code ? std::string(1, type.separator) + file.whole_record() : file.whole_record();
        cards.line = file.number();
        if (file.has_no_end())
            cards.warn(warning::last_line_without_end);
        if (file.is_respelt())
            cards.warn(warning::signs_were_respelt);
        if (has_more)
            cards.refuse(refusal::more_cells_than_titles, text);
        else if (read > 0)
            refuse_value(read, text);
        else if (!file.refused_characters().empty())
            cards.refuse(refusal::unknown_characters, text);
        else if (came.wrong.reason)
            cards.refuse(came.wrong.reason, text, came.wrong.field, came.wrong.about);
        else if (has_stock())
            take_stock(text);
        else if (!has_cards())
            take_price(text);
        else if (wish.does == TextImport::Does::remove)
            remove_card(text);
        else
            take_card(text);
        return 0;
    }

    // A barcode that its card has whole can't have been changed there.
    void find_shortened_numbers()
    {
        for (const auto& [field, text] : came.shortened)
            if (const std::string whole = has_cards()
                    ? number_behind(*wish.archive, record, field, text, cards.last_known_card())
                    : std::string();
                !whole.empty())
                stored::put_text(field.in(std::span(record)), whole);
            else
                came.wrong = {refusal::number_shortened, field.id};
    }

    // False: a person has to say whether that one is meant.
    bool takes_code_of(const KnownCard& known, std::int32_t doubt)
    {
        const Field key = key_field(*wish.archive);
        if (!known.code.empty() && !known.is_sure) {
            came.wrong = {doubt, key.id, "Scheda: " + known.code + ' ' + known.name};
            return false;
        }
        if (!known.code.empty())
            stored::put_text(key.in(std::span(record)), known.code);
        return true;
    }

    void remove_card(const std::string& text)
    {
        if (takes_code_of(
                find_with_zeros(*wish.archive, record, cards.last_known_card()), refusal::perhaps_lost_zeros))
            cards.remove(record, text);
        else
            cards.refuse(came.wrong.reason, text, came.wrong.field, came.wrong.about);
    }

    // Some lists have no codes, and others have lost the zeros of theirs: brought in again, their cards would
    // stand here twice.
    bool finds_own_card()
    {
        const Field key = key_field(*wish.archive);
        const bool is_party = wish.archive->code == DBCF::code;
        const bool has_code = is_party && stored::characters(key.in(ConstBytes(record))).size() > 1;
        const KnownCard known = has_code || wish.by == ImportedBy::program ? KnownCard()
            : is_party ? find_same_party(RecordView<DBCF::Stored>(record), cards.last_known_card())
                       : find_with_zeros(*wish.archive, record, cards.last_known_card());
        if (!takes_code_of(known, is_party ? refusal::perhaps_known_party : refusal::perhaps_lost_zeros))
            return false;
        if (is_party && !known.code.empty())
            complete_known_party(known);
        return true;
    }

    // Its empty cells have left what was proposed to him when he was new.
    void complete_known_party(const KnownCard& known)
    {
        for (const Field& field : known.kept)
            if (cards.holds_vat_number(field.id))
                cards.warn(warning::number_was_kept, field.id);
        std::erase_if(came.given,
            [&](const Field& field) { return is_among(came.empty, field) || is_among(known.kept, field); });
        take_countries_off();  // his is known now
    }

    void take_card(const std::string& text)
    {
        std::vector<Field>& given = came.given;
        if (wish.archive->code == DBCF::code)
            complete_name();
        if (!finds_own_card())
            return void(cards.refuse(came.wrong.reason, text, came.wrong.field, came.wrong.about));
        if (const std::string group = missing_group(wish.archive->code, record); !group.empty())
            return void(cards.refuse(refusal::no_such_group, text, key_field(*wish.archive).id,
                "Manca: " + group + ", che sono le prime due lettere del codice"));
        if (wish.archive->code == DBMG::code)
            complete_article(given);
        if (wish.archive->code == DBCF::code) {
            complete_nation();
            complete_account();
        }
        if (lines_of_parts.contains(file.number()))
            return void(cards.refuse(refusal::document_in_parts, text));
        const bool is_item = wish.archive->code == DBPA::code;
        if (is_item || is_foreign_bill()) {
            std::erase_if(given, [this](const Field& field) { return is_among(came.empty, field); });
            const std::int32_t answer = is_item ? complete_open_item(RecordRef<DBPA::Stored>(record), given)
                                                : complete_bill(RecordRef<DBEF::Stored>(record), given,
                                                    has_ids ? ListOf::norvo : ListOf::another_program);
            if (answer && !warns(answer))
                return void(cards.refuse(answer, text));
            if (answer)
                cards.warn(answer);
            forget_as_empty(given);
        }
        if (checked_parties.contains(text))
            return pass_over(text);
        // Elsewhere nobody has said that it is to be empty.
        cards.take(record, given, text, is_exported ? std::span<const Field>() : came.empty);
        if (wish.pass == Writing::check && cards.reason == 0 && wish.archive->code == DBCF::code)
            checked_parties.insert(text);
    }

    // Of another program's list, whose numbers may be those of other bills here. What else names a bill that
    // stands already changes it.
    bool is_foreign_bill() const
    {
        if (wish.archive->code != DBEF::code || is_exported)
            return false;
        const auto differs = [this](const Field& field, ConstBytes known) {
            return is_among(came.given, field)
                && !holds_the_same(field, field.in(ConstBytes(record)), field.in(known));
        };
        const auto known = find_record(DBEF::by_number(RecordView<DBEF::Stored>(record)[DBEF::number]));
        const Field* const invoice = field_at(DBEF::document.front().offset);
        return !known || differs(DBEF::party, known.bytes()) || (invoice && differs(*invoice, known.bytes()));
    }

    // What has been worked out for a line stands in it, though its own cell had nothing.
    void forget_as_empty(const std::vector<Field>& found)
    {
        std::erase_if(came.empty, [&](const Field& field) { return is_among(found, field); });
    }

    void complete_article(std::vector<Field>& given)
    {
        const RecordView<DBMG::Stored> article(record);
        if (article[DBMG::description].empty()
            && !has_record(DBMG::by_code(to_capitals(article[DBMG::MGCD]))))
            cards.warn(warning::article_without_name);
        find_price_without_vat(given);
    }

    // A shop's list may have its prices with VAT alone, which the card only works out.
    void find_price_without_vat(std::vector<Field>& given)
    {
        const auto has = [&](const Field& field) { return is_among(given, field); };
        const auto is_empty = [&](const Field& field) { return is_among(came.empty, field); };
        const bool has_price
            = has(DBMG::sale_price) && (!is_empty(DBMG::sale_price) || is_empty(DBMG::price_with_vat));
        if (!has(DBMG::price_with_vat) || has_price)
            return;
        RecordRef<DBMG::Stored> article {std::span(record)};
        const auto known = find_record(DBMG::by_code(to_capitals(article[DBMG::MGCD])));
        std::erase_if(given, [](const Field& field) {
            return field.id == DBMG::price_with_vat.id || field.id == DBMG::sale_price.id;
        });
        if (holds_the_same(DBMG::price_with_vat, DBMG::price_with_vat.in(article.bytes()),
                DBMG::price_with_vat.in(known.bytes())))
            return;
        const bool says_code = has(DBMG::vat_code) && (known || !article.blank(DBMG::vat_code));
        rules::Dec rate;
        PercIva(says_code ? article[DBMG::vat_code]
                : known   ? known[DBMG::vat_code]
                          : fixed_codes()[TBXF::article_vat_code],
            rate);
        article.set(DBMG::sale_price, rules::price_without_vat(article[DBMG::price_with_vat], rate));
        given.push_back(DBMG::sale_price);
        forget_as_empty({DBMG::sale_price});
    }

    // What tells a supplier's invoices apart stands at the end of their numbers.
    bool names_document(const Field& field) const
    {
        const std::size_t invoices = DBEF::document.front().offset;
        return wish.archive->code == DBPA::code ? field.id == DBPA::document.id
                                                : wish.archive->code == DBEF::code && field.offset >= invoices
                && field.offset < invoices + DBEF::document.size() * DBEF::Document::Stored::length;
    }

    bool names_one_of(Code table, const Field& field) const
    {
        return std::ranges::any_of(
            database::find_archive(wish.archive->code)->references, [&](const database::Reference& one) {
                return one.archive == table && one.offset == field.offset;
            });
    }

    // Spreadsheets show the code 22 as "22%", "22,00%" or "22.0".
    static std::string_view vat_code_in(std::string_view text)
    {
        const std::string_view typed = trim(text);
        std::string_view rate = typed;
        if (rate.ends_with('%'))
            rate = trim(rate.substr(0, rate.size() - 1));
        const std::size_t end = std::min(rate.find_first_not_of("0123456789"), rate.size());
        const std::string_view rest = rate.substr(end);
        const bool is_whole = rest.empty()
            || ((rest[0] == ',' || rest[0] == '.') && rest.find_first_not_of('0', 1) == rest.npos);
        const bool is_shorter = end > 0 && is_whole && end < text.size();
        return is_shorter && !has_record(TBAI::by_code(typed)) ? rate.substr(0, end) : text;
    }

    // Other programs write the discount itself, as 3 or 10+5%.
    static std::string discount_code_in(std::string_view text)
    {
        std::string typed(trim(text));
        if (typed.empty() || has_card_with_code(TBSC::code, to_capitals(typed)))
            return typed;
        std::erase_if(typed, [](char sign) { return sign == '%' || sign == ' '; });
        const auto known = find_record(TBSC::by_expression(typed));
        return known ? known[TBSC::SCCD] : typed;
    }

    // Other programs write its sign, as USD or $.
    static std::string currency_in(std::string_view text)
    {
        static constexpr std::pair<std::string_view, std::string_view> signs[]
            = {{"€", "EUR"}, {"$", "USD"}, {"£", "GBP"}};
        const std::string sign = to_capitals(trim(text));
        if (sign.empty() || has_card_with_code(TBVA::code, sign))
            return std::string(text);
        std::string letters = sign;
        for (const auto& [drawn, written] : signs)
            if (to_utf8(sign) == drawn)
                letters = written;
        for (const auto& currency : scan(TBVA::by_code()))
            if (const std::string known = to_capitals(trim(currency.characters(TBVA::symbol)));
                known == sign || known == letters)
                return currency[TBVA::VACD];
        return std::string(text);
    }

    // 1: it stands in the record, without what other programs write around it.
    std::int32_t take_text(const Field& field, std::string_view text, Refused& wrong)
    {
        const bool is_vat_number = has_cards() && cards.holds_vat_number(field.id);
        if (wish.archive->code == DBCF::code && field.id == DBCF::CFCC.id) {
            came.iban = iban_in(text);
            if (!came.iban.empty())
                return 1;
        }
        std::string_view number = is_vat_number ? rules::without_country(text) : text;
        if (has_cards() && names_one_of(TBAI::code, field))
            number = vat_code_in(text);
        std::string currency;
        if (has_cards() && names_one_of(TBVA::code, field))
            number = currency = currency_in(text);
        std::string discount;
        if (has_cards() && names_one_of(TBSC::code, field)) {
            number = discount = discount_code_in(text);
            if (!discount.empty() && !has_card_with_code(TBSC::code, to_capitals(discount))) {
                wrong = {refusal::not_in_table, field.id, MGetString(text_id::TXSC)};
                return 1;
            }
        }
        if (names_document(field) && is_too_long(number, field.length)) {
            number = trim(number);
            if (number.size() > field.length) {
                number.remove_prefix(number.size() - field.length);
                cards.warn(warning::number_without_beginning, field.id);
            }
        }
        if (is_shortened(number))
            came.shortened.emplace_back(field, number);
        if (is_vat_number)
            came.vat_numbers.emplace_back(field, number);
        else if (names_other_cards(wish.archive->code, field))
            came.named_cards.emplace_back(field, number);
        else if (wish.archive->code == DBCF::code && field.id == DBCF::CFDE.id
            && is_too_long(number, field.length))
            came.long_name = trim(number);
        else if (is_too_long(number, field.length)) {
            if (!has_cards() || names_card(wish.archive->code, field.offset))
                wrong = {refusal::code_too_long, field.id};
            else
                cards.warn(warning::text_was_cut, field.id);
        }
        if (number == text)
            return 0;
        stored::put_text(field.in(std::span(record)), number);
        return 1;
    }

    // Says how the value is to be written.
    void refuse_value(std::int32_t column, std::string_view text)
    {
        const IndexColumn& field = fields[static_cast<std::size_t>(column) - 1];
        const auto type = field.item.type;
        IEMField cell;
        file.again();
        for (std::int32_t i = 0; i < column && file.next_field(cell); ++i) { }
        file.finish();
        cards.refuse(is_unclear_number(cell.text)                 ? refusal::thousands_or_decimals
                : type == item_type::fixed || shows_amount(field) ? refusal::amount_needed
                : type == item_type::date                         ? refusal::no_such_date
                : type == item_type::time                         ? refusal::no_such_hour
                                                                  : refusal::invalid_value,
            text, field.item.id);
    }

    // Nothing has changed until its movement is stored.
    void take_stock(const std::string& text)
    {
        const bool has_none = RecordView<DBRM::Stored>(record).blank(DBRM::quantity);
        if (const std::int32_t refused = has_none ? 0 : stock.add(cards, record, came.given, text))
            return void(cards.refuse(refused, text));
        ++stock_lines;
        pass_over(text);
    }

    void pass_over(const std::string& text)
    {
        cards.take(text, [](ImportOutcome& done) {
            done = ImportOutcome::unchanged;
            return Result();
        });
    }

    void take_price(const std::string& text)
    {
        const std::string code = code_of_price(record);
        if (cards.stood_before(code, text))
            return;
        cards.take(text, [this](ImportOutcome& done) { return write_price(done); });
        if (cards.reason == 0)
            cards.note_line(code, text);
    }

    Result write_price(ImportOutcome& done) const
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

    const Field* field_at(std::size_t offset) const
    {
        const auto stored = wish.archive->definition->fields;
        const auto field = std::ranges::find(stored, offset, &Field::offset);
        return field == stored.end() ? nullptr : &*field;
    }

    const TextImport& wish;
    const FileSpec& path;
    TextFields fields;
    std::vector<std::string> unknown;  // columns that the file has beside them
    CardImport cards;
    bool has_titles = false;
    bool lacks_code = false;   // the logs have its column: whose card a line means a person writes there
    bool has_ids = false;      // before some titles, as this program writes them
    bool is_exported = false;  // by this program, with nearly all that a card has
    RecordText file;
    IEMType type;
    std::vector<std::byte> record;
    Line came;
    std::optional<ZerosInFile> zeros;
    std::set<int> lines_of_parts;           // of a document that has several
    std::set<std::string> checked_parties;  // that a check hasn't stored, and so doesn't find
    OpeningStock stock;
    int stock_lines = 0;  // that went into it, or have none
};

}

// Several lines a card, or changes of any archive that another installation has sent.
static Result import_cards(
    const TextImport& wish, const FileSpec& path, bool is_from_exchange, const FileSpec& known_as = {})
{
    if (wish.does == TextImport::Does::store && !is_from_exchange
        && !goes_on_without(unknown_columns(wish.archive->code, path)))
        return database::code::cancelled;
    const CardTextWish cards {.file = path,
        .known_as = known_as,
        .does
        = wish.does == TextImport::Does::remove ? CardTextWish::Does::remove : CardTextWish::Does::store,
        .pass = wish.pass,
        .rights = get_permission(wish.archive->code, right::any)};
    const std::unique_ptr<CardText> text
        = is_from_exchange ? import_automatico(cards) : import_from_file(*wish.archive, cards);
    std::optional<Job> job(
        std::in_place, id("IMPO"), work_in_words(wish), static_cast<std::int32_t>(text->length()));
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
            {.archive = wish.archive->code,
                .does = wish.does,
                .only_checked = wish.pass == Writing::check,
                .was_stopped = was_stopped,
                .last_line = text->outcome().last_line,
                .file = known_as.empty() ? path : known_as});
    return !ended.ok() || read == file_error::end_of_file ? ended : read;
}

namespace {

// What the first line of a file says of the others.
struct FirstLine {
    bool is_of_cards = false;  // with rows: "TYPE" and their names, or the number that a head begins with
    bool is_of_changes = false;
    char separator = '\t';
    std::string text;
};

// A copy with tabulators of a file that a spreadsheet has written otherwise; it goes with this. Of the
// comments it has those that say how the lines are to be read.
class TabulatedCopy {
public:
    enum class Quotes { stay, fall_away };

    TabulatedCopy() = default;
    ~TabulatedCopy()
    {
        std::error_code left_behind;
        if (!folder.empty())
            std::filesystem::remove_all(folder, left_behind);
    }
    TabulatedCopy(const TabulatedCopy&) = delete;
    TabulatedCopy& operator=(const TabulatedCopy&) = delete;

    Result write(const FileSpec& file, char separator, Quotes quotes = Quotes::stay)
    {
        std::error_code unknown;
        std::string own = std::filesystem::temp_directory_path(unknown) / "norvo-XXXXXX";
        if (unknown || !::mkdtemp(own.data()))
            return code_from_errno(unknown ? unknown.value() : errno);
        folder = own;
        path = folder + '/' + FAGetFileName(file);
        IEMType lines;
        lines.use_spreadsheets(separator);
        RecordText text;
        Result read = text.open(file);
        text.is_whole = [](std::string_view) { return true; };
        std::string copy;
        for (const std::string& comment : names_in_file(file))
            copy += comment + '\r';
        while (read.ok() && (read = text.next(lines)).ok()) {
            const std::string line = text.whole_record();
            for (std::string_view rest = line; !rest.empty();) {
                const std::string cell = next_field(rest, separator);
                copy += quotes == Quotes::stay ? as_field(cell) : cell;
                copy.append(rest.empty() ? 0 : 1, '\t');
            }
            if (!text.has_no_end())
                copy += '\r';
        }
        return read == file_error::end_of_file ? replace_file(path, std::as_bytes(std::span(copy))) : read;
    }

    FileSpec path;

private:
    std::string folder;  // its own: the file may lie where nobody may write, or several may import from there
};

}

static FirstLine first_line_of(const FileSpec& path)
{
    FirstLine first;
    const IEMType lines;
    RecordText file;
    if (!file.open(path).ok() || !file.next(lines).ok())
        return first;
    first.text = to_utf8(file.record());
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
static Result import_changes(const TextImport& wish, const FileSpec& file, const FirstLine& first)
{
    if (wish.does == TextImport::Does::remove)
        return refusal::file_says_what_to_do;
    if (first.separator == '\t' && !first.text.ends_with('\t'))
        return import_cards(wish, file, true);
    TabulatedCopy copy;
    const Result written = copy.write(file, first.separator, TabulatedCopy::Quotes::fall_away);
    return written.ok() ? import_cards(wish, copy.path, true, file) : written;
}

static Result import_with_rows(const TextImport& wish, const FileSpec& file, const FirstLine& first)
{
    if (first.text.empty() || (first.is_of_cards && first.separator == '\t'))
        return import_cards(wish, file, false);
    if (first.is_of_cards) {
        TabulatedCopy copy;
        const Result written = copy.write(file, first.separator);
        return written.ok() ? import_cards(wish, copy.path, false, file) : written;
    }
    TextImport list = wish;
    const bool is_of_movements = wish.archive->code == DBMV::code;
    if (is_of_movements)
        list.archive = &opening_stock();
    // An open item is whole without rows: its instalments follow from its terms.
    if (wish.does == TextImport::Does::remove)
        return refusal::export_to_remove;
    if (!is_of_movements && wish.archive->code != DBPA::code)
        return refusal::rows_needed;
    if (is_of_movements && !is_opening_stock(first.text))
        return refusal::movement_rows_needed;
    list.fields = all_text_fields(*list.archive);
    return Import(list, file).run();
}

// 0, or why it is no text that can be read, as its first bytes tell.
static std::int32_t refusal_of_format(const FileSpec& path)
{
    std::array<char, 4> first {};
    std::ifstream(path, std::ios::binary).read(first.data(), first.size());
    const std::string_view mark(first.data(), first.size());
    if (mark == "PK\x03\x04" || mark == "\xD0\xCF\x11\xE0")
        return refusal::file_is_workbook;
    return mark.starts_with("\xFF\xFE") || mark.starts_with("\xFE\xFF") ? refusal::text_is_utf16 : 0;
}

Result do_import(const TextImport& wish, const FileSpec& file)
{
    if (std::error_code unknown; !std::filesystem::exists(file, unknown) && !unknown)
        return file_error::not_found;
    if (const std::int32_t refused = refusal_of_format(file))
        return refused;
    const FirstLine first = first_line_of(file);
    if (first.is_of_changes)
        return import_changes(wish, file, first);
    return has_lines_of_rows(*wish.archive) ? import_with_rows(wish, file, first) : Import(wish, file).run();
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

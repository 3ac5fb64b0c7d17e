#include "norvo/upkeep/archive_import.h"

#include "common/arrivals.h"
#include "common/errors.h"
#include "common/fields.h"
#include "common/spreadsheets.h"
#include "common/transfers.h"
#include "common/upgrades.h"
#include "common/upkeep.h"
#include "kt4/base/text.h"
#include "kt4/files/delimited.h"
#include "norvo/exchange/cards/arriving_cards.h"
#include "norvo/exchange/cards/card_lines.h"
#include "norvo/exchange/cards/changed_cards.h"
#include "norvo/exchange/cards/known_cards.h"
#include "norvo/exchange/cards/typed_text.h"
#include "norvo/exchange/schedule.h"
#include "norvo/prints/job.h"
#include "norvo/session/alerts.h"
#include "norvo/session/columns.h"
#include "norvo/trade/nations.h"
#include "norvo/upkeep/bill_text.h"
#include "norvo/upkeep/given_fields.h"
#include "norvo/upkeep/list_file.h"
#include "norvo/upkeep/list_line.h"
#include "norvo/upkeep/list_memory.h"
#include "norvo/upkeep/listed_archive.h"
#include "norvo/upkeep/open_item_text.h"
#include "norvo/upkeep/opening_stock_text.h"
#include "norvo/upkeep/price_text.h"
#include "norvo/upkeep/tabulated_copy.h"
#include "records/DBCF.h"
#include "records/DBEF.h"
#include "records/DBMG.h"
#include "records/DBMV.h"
#include "records/DBPA.h"
#include "records/DBRM.h"

#include <algorithm>
#include <array>
#include <filesystem>
#include <fstream>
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
    int restored = 0;         // that were marked as deleted
    int deleted_here = 0;     // since the list has left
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
    if (ending.restored > 0)
        add(MGetString(text_id::XQRB, {std::to_string(ending.restored)}));
    if (cards.known > 0)
        add(MGetString(text_id::TXUN, {std::to_string(cards.known)}));
    if (cards.changed_here > 0)
        add(MGetString(text_id::TXCH, {std::to_string(cards.changed_here)}));
    if (cards.deleted_here > 0)
        add(MGetString(text_id::TXDH, {std::to_string(cards.deleted_here)}));
    if (ending.deleted_here > 0)
        add(MGetString(text_id::TXLD, {std::to_string(ending.deleted_here)}));
    if (cards.made_by_others > 0)
        add(MGetString(text_id::TXMB, {std::to_string(cards.made_by_others)}));
    if (ending.only_checked)
        add(MGetString(text_id::TXCK));
    if (ending.was_stopped && ending.archive == opening_stock().code && !ending.only_checked)
        add(MGetString(text_id::TXSO));
    else if (ending.was_stopped)
        add(ending.only_checked || ending.does == TextImport::Does::remove ? MGetString(text_id::TXST)
                : ending.last_line > 0 ? MGetString(text_id::TXSL, {std::to_string(ending.last_line)})
                                       : MGetString(text_id::TXSA));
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
    constexpr std::size_t told = 8;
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
        , cards(*wish.archive, path, wish.pass)
        , list(wish, path)
        , line(wish, list, cards)
    {
        cards.rights = get_permission(wish.archive->code, right::any);
        cards.restores_cards = wish.by == ImportedBy::person;
        cards.is_foreign_number = is_foreign_vat_number;
        cards.took_zeros = [this](const Field& column) { return list.took_zeros(column); };
    }

    Result run()
    {
        if (const Result opened = file.open(path); !opened.ok())
            return opened;
        if (const Result known = list.has_cards() ? cards.leave_new_cards() : Result(0); !known.ok())
            return known;
        Result read = list.read_names();
        if (read == database::code::cancelled || read == refusal::separator_unknown)
            return read;
        if (wish.does == TextImport::Does::store && wish.by == ImportedBy::person
            && !goes_on_without(list.unknown))
            return database::code::cancelled;
        const auto length = static_cast<std::int32_t>(file.length());
        std::optional<Job> job(std::in_place, id("IMPO"), work_in_words(wish), length);
        if (!*job || !learns_of_list(*job))
            return database::code::cancelled;
        cards.heading = list.heading;
        cards.has_all_figures = list.has_all_figures;
        const std::int32_t to_store = list.has_stock() ? length * 2 / 3 : 0;  // which takes its time
        job->phase("", length + to_store);
        while (read.ok() && cards.go_on([&] { return shows_progress(*job, file.position()); }))
            read = take_next();
        if (!job->stopped() && !goes_on_without_values())
            return database::code::cancelled;
        stock.store(cards, wish.pass, [&](std::size_t done, std::size_t all) {
            return shows_progress(
                *job, length + to_store * static_cast<std::int64_t>(done) / static_cast<std::int64_t>(all));
        });
        const bool was_stopped = job->stopped();
        if (!was_stopped)
            ask_about_deleted();
        else if (!deleted.empty())
            leave_deleted_for_next_time();
        const Result ended = cards.end();
        if (memory && ended.ok() && wish.pass == Writing::commit)
            ignore(memory->keep_taken(), "what has come then counts as changed there, too");
        job.reset();
        const int changed_here = memory ? memory->changed_here : 0;
        const int deleted_here = memory ? memory->deleted_here : 0;
        const int known = cards.unchanged - stock_lines - changed_here - deleted_here;
        tell_outcome({.imported = cards.imported,
                         .known = known,
                         .errors = cards.errors,
                         .warnings = cards.warnings,
                         .error_logs = {cards.error_log()},
                         .warning_logs = {cards.warning_log()},
                         .marked = cards.marked,
                         .changed_here = changed_here},
            {.archive = wish.archive->code,
                .does = wish.does,
                .only_checked = wish.pass == Writing::check,
                .was_stopped = was_stopped,
                .last_line = list.is_known_again() ? 0 : file.number(),
                .is_cut = file.is_cut(),
                .file = path,
                .by = wish.by,
                .opened_articles = stock.articles(),
                .restored = cards.restored,
                .deleted_here = deleted_here});
        return !ended.ok() || read == file_error::end_of_file ? ended : Result(std::min(read.code, 0));
    }

private:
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
        list.goes_on = {};
        return is_wanted;
    }

    // It may come back by this person.
    void remember_list()
    {
        if (wish.by != ImportedBy::person || wish.does != TextImport::Does::store || list.has_stock()
            || has_lines_of_rows(*wish.archive) || !KeptLines::tell_cards_apart(*wish.archive))
            return;
        memory.emplace(*wish.archive, path, list);
        if (!memory->is_begun() && !list.is_known_again() && !list.lacks_code)
            return memory.reset();
        cards.may_lack_zeros = false;
        cards.join
            = [this](std::span<std::byte> of, std::span<const Field> given, ConstBytes card, Code& at) {
                  const Result joined = memory->join(of, given, card, at);
                  for (const Field& field : memory->doubtful)
                      cards.warn(warning::rewritten_stays, field.id);
                  for (const Field& field : memory->kept_zeros)
                      if (list.took_zeros(field))
                          cards.warn(warning::zeros_stay, field.id);
                  return joined;
              };
        line.as_it_left = [this](ConstBytes of) { return memory->as_it_left(of); };
    }

    // Else the price without it would be worked out anew.
    void leave_price_with_vat()
    {
        constexpr Field price = DBMG::price_with_vat;
        const std::vector<std::byte> left = line.as_it_left(line.record);
        if (!left.empty()
            && holds_the_same(price, price.in(ConstBytes(line.record)), price.in(ConstBytes(left))))
            std::erase_if(line.given, [](const Field& field) { return field.id == price.id; });
    }

    struct ListedCard {
        std::vector<std::byte> record;
        std::vector<Field> given;
        std::vector<Field> empty;  // of them
        std::string text;
        int line = 0;
    };

    void take_over(ListedCard card)
    {
        const int warnings = cards.warnings;
        cards.line = card.line;
        const ImportOutcome done = list.has_cards()
            ? cards.take(card.record, card.given, card.text, card.empty)
            : cards.take(card.text, [&](ImportOutcome& written) { return write_price(card, written); });
        if (!memory || cards.reason != 0)
            return;
        if (memory->is_deleted())
            deleted.push_back(std::move(card));
        else
            memory->note_taken(done == ImportOutcome::imported ? cards.taken : 0, cards.warnings > warnings);
    }

    // Whoever has changed others there doesn't want them back; whoever has deleted them by mistake does.
    void ask_about_deleted()
    {
        if (deleted.empty() || wish.pass == Writing::check)
            return;
        constexpr std::size_t told = 5;
        std::string codes;
        for (const ListedCard& card : deleted | std::views::take(told))
            codes += (codes.empty() ? "" : ", ") + name_of(card);
        if (deleted.size() > told)
            codes += "…";
        cards.store();
        memory->brings_back
            = agreed(MGetString(text_id::TXLB, {codes}), "&Rimettile in archivio", "&Lasciale eliminate");
        if (!memory->brings_back)
            return;
        count_without_deleted();
        for (ListedCard& card : std::exchange(deleted, {}))
            if (cards.go_on())
                take_over(std::move(card));
    }

    void leave_deleted_for_next_time()
    {
        memory->leave_deleted_unasked();
        count_without_deleted();
    }

    void count_without_deleted()
    {
        memory->deleted_here -= static_cast<int>(deleted.size());
        cards.unchanged -= static_cast<int>(deleted.size());
    }

    std::string name_of(const ListedCard& card) const
    {
        if (!list.has_cards())
            return code_of_price(card.record);
        const Field key = key_field(*wish.archive);
        return key.type == item_type::text ? stored::text(key.in(ConstBytes(card.record)))
                                           : std::to_string(stored::number(key.in(ConstBytes(card.record))));
    }

    // Once it is stored the list with its costs is refused, and each would have to be typed.
    bool goes_on_without_values() const
    {
        return wish.pass == Writing::check || !stock.is_worth_nothing()
            || agreed(MGetString(text_id::TXNV), "&Importa a zero");
    }

    Result take_next()
    {
        const Result read = line.read();
        if (read < 0)
            return read;
        const bool has_more = line.has_more_cells();
        if ((!line.has_text && !has_more) || (list.has_stock() && line.is_below_list())
            || line.is_count_of_parties())
            return 0;
        const std::string text = list.lacks_code ? std::string(1, list.type.separator) + file.whole_record()
                                                 : file.whole_record();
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
        else if (line.wrong.reason)
            cards.refuse(line.wrong.reason, text, line.wrong.field, line.wrong.about);
        else if (list.has_stock())
            take_stock(text);
        else if (!list.has_cards())
            take_price(text);
        else if (wish.does == TextImport::Does::remove)
            remove_card(text);
        else
            take_card(text);
        return 0;
    }

    // False: a person has to say whether that one is meant.
    bool takes_code_of(const KnownCard& known, std::int32_t doubt)
    {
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
        return !memory
            || takes_code_of(memory->find_rewritten(line.record, line.given), refusal::code_rewritten);
    }

    void remove_card(const std::string& text)
    {
        if (takes_code_of(find_with_zeros(*wish.archive, line.record, cards.last_known_card()),
                refusal::perhaps_lost_zeros))
            cards.remove(line.record, text);
        else
            cards.refuse(line.wrong.reason, text, line.wrong.field, line.wrong.about);
    }

    // Some lists have no codes, and others have lost the zeros of theirs: brought in again, their cards would
    // stand here twice.
    bool finds_own_card()
    {
        const Field key = key_field(*wish.archive);
        const bool is_party = wish.archive->code == DBCF::code;
        const bool has_code = is_party && stored::characters(key.in(ConstBytes(line.record))).size() > 1;
        const KnownCard known = has_code || wish.by == ImportedBy::program ? KnownCard()
            : is_party ? find_same_party(RecordView<DBCF::Stored>(line.record), cards.last_known_card())
                       : find_with_zeros(*wish.archive, line.record, cards.last_known_card());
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
        std::erase_if(line.given,
            [&](const Field& field) { return is_among(line.empty, field) || is_among(known.kept, field); });
        line.take_countries_off();  // his is known now
    }

    void take_card(const std::string& text)
    {
        std::vector<Field>& given = line.given;
        if (wish.archive->code == DBCF::code)
            line.complete_name();
        if (!finds_code_that_left() || !finds_own_card())
            return void(cards.refuse(line.wrong.reason, text, line.wrong.field, line.wrong.about));
        if (const std::string group = missing_group(wish.archive->code, line.record); !group.empty())
            return void(cards.refuse(refusal::no_such_group, text, key_field(*wish.archive).id,
                "Manca: " + group + ", che sono le prime due lettere del codice"));
        if (wish.archive->code == DBMG::code) {
            leave_price_with_vat();
            line.complete_article();
        }
        if (wish.archive->code == DBCF::code) {
            line.complete_nation();
            line.complete_account();
        }
        if (list.has_part_of_document())
            return void(cards.refuse(refusal::document_in_parts, text));
        const bool is_item = wish.archive->code == DBPA::code;
        if (is_item || is_foreign_bill()) {
            std::erase_if(given, [this](const Field& field) { return is_among(line.empty, field); });
            const std::int32_t answer = is_item
                ? complete_open_item(RecordRef<DBPA::Stored>(line.record), given)
                : complete_bill(RecordRef<DBEF::Stored>(line.record), given,
                    list.has_ids ? ListOf::norvo : ListOf::another_program);
            if (answer && !warns(answer))
                return void(cards.refuse(answer, text));
            if (answer)
                cards.warn(answer);
            line.forget_as_empty(given);
        }
        if (checked_parties.contains(text))
            return pass_over(text);
        // Elsewhere nobody has said that it is to be empty. A line that was exported has all its figures, and
        // one that was typed below hasn't.
        const bool was_exported
            = list.is_exported && std::ranges::none_of(line.empty, [](const Field& field) {
                  return field.type == item_type::integer || field.type == item_type::fixed;
              });
        take_over(
            {line.record, given, was_exported ? std::vector<Field>() : line.empty, text, file.number()});
        if (wish.pass == Writing::check && cards.reason == 0 && wish.archive->code == DBCF::code)
            checked_parties.insert(text);
    }

    // Of another program's list, whose numbers may be those of other bills here. What else names a bill that
    // stands already changes it.
    bool is_foreign_bill() const
    {
        const bool has_number = is_among(line.given, DBEF::number);
        if (wish.archive->code != DBEF::code || (list.is_exported && has_number))
            return false;
        const auto differs = [this](const Field& field, ConstBytes known) {
            return is_among(line.given, field)
                && !holds_the_same(field, field.in(ConstBytes(line.record)), field.in(known));
        };
        const auto known = find_record(DBEF::by_number(RecordView<DBEF::Stored>(line.record)[DBEF::number]));
        const Field* const invoice = list.field_at(DBEF::document.front().offset);
        return !known || differs(DBEF::party, known.bytes()) || (invoice && differs(*invoice, known.bytes()));
    }

    // Says how the value is to be written.
    void refuse_value(std::int32_t column, std::string_view text)
    {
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
        const bool has_none = RecordView<DBRM::Stored>(line.record).blank(DBRM::quantity);
        if (const std::int32_t refused = has_none ? 0 : stock.add(cards, line.record, line.given, text))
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
        if (!finds_code_that_left())
            return void(cards.refuse(line.wrong.reason, text, line.wrong.field, line.wrong.about));
        const std::string code = code_of_price(line.record);
        if (cards.stood_before(code, text))
            return;
        take_over({line.record, line.given, {}, text, file.number()});
        if (cards.reason == 0)
            cards.note_line(code, text);
    }

    Result write_price(const ListedCard& card, ImportOutcome& done) const
    {
        if (wish.does == TextImport::Does::remove) {
            done = ImportOutcome::deleted;
            return remove_price(card.record);
        }
        const auto join = [&](std::span<std::byte> text, ConstBytes price) {
            Code at = 0;
            return cards.join ? cards.join(text, card.given, price, at) : Result(0);
        };
        return store_price(card.record, join, done);
    }

    const TextImport& wish;
    const FileSpec& path;
    CardImport cards;
    ListFile list;
    const TextFields& fields = list.fields;
    RecordText& file = list.file;
    ListLine line;
    std::optional<ListMemory> memory;       // of a list that may come again
    std::vector<ListedCard> deleted;        // here, since then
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
    std::optional<Job> job(std::in_place, id("IMPO"), work_in_words(wish), 0);
    if (!*job)
        return database::code::cancelled;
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
    if (const archinfo* const listed
        = wish.by == ImportedBy::person ? listed_archive(*wish.archive, first.text) : nullptr) {
        const std::string name(listed->definition->name);
        say_outcome(MGetString(text_id::TXAL, {name, wish.archive->definition->name, name}));
        return database::code::cancelled;
    }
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

/*
 * Puts an import into words: its title, the questions that it asks a person on the way, and the
 * account at its end. The questions return the answer, and leave acting on it to the caller. At
 * the end tell_outcome joins the counts of the cards with what the caller gathered in Ending, and
 * adds one paragraph for each thing that has happened. An import run by the program is noted
 * instead, without these paragraphs. Long lists of names are cut by first_of.
 */
#include "norvo/upkeep/import_outcome.h"

#include "common/errors.h"
#include "common/spreadsheets.h"
#include "common/transfers.h"
#include "common/upkeep.h"
#include "kt4/base/text.h"
#include "norvo/exchange/cards/arriving_cards.h"
#include "norvo/exchange/schedule.h"
#include "norvo/prints/job.h"
#include "norvo/session/alerts.h"
#include "norvo/session/company_records.h"
#include "norvo/upkeep/opening_stock_text.h"

#include <algorithm>
#include <ranges>

namespace norvo {

std::string work_in_words(const TextImport& wish)
{
    // A check comes first: a removal that is only checked is called a check.
    const Code words = wish.pass == Writing::check ? text_id::TXRK
        : wish.does == TextImport::Does::remove    ? text_id::TXRI
                                                   : text_id::TXIM;
    return MGetString(words, {wish.archive->definition->name});
}

static std::string names_of(const std::vector<FileSpec>& files)
{
    std::string names;
    // Names without folders. tell_outcome takes an empty answer to mean that there is no log to
    // point to.
    for (const FileSpec& file : files)
        add_to_list(names, FAGetFileName(file));
    return names;
}

static std::string counts_in_words(const CardText::Outcome& cards, const Ending& ending)
{
    const bool removes = ending.does == TextImport::Does::remove;
    if (!removes && !ending.only_checked)
        return formatted(
            "Schede importate: %d, Errori: %d, Warning: %d", cards.imported, cards.errors, cards.warnings);
    // Whatever isn't only checked is a removal here, since a real import has returned above.
    return MGetString(!ending.only_checked ? text_id::TXGO
            : removes                      ? text_id::TXCG
                                           : text_id::TXCI,
        {std::to_string(cards.imported), std::to_string(cards.errors), std::to_string(cards.warnings)});
}

// "Listino «7», «8»; Pagamento «RiBa 30 gg»"
static std::string names_of(const MissingCards& missing)
{
    // Per title, not in all: of ten missing price lists eight are named, and "…" stands for the
    // others.
    constexpr std::size_t told = 8;
    std::string names;
    for (const auto& [title, cards] : missing) {
        std::vector<std::string> quoted;
        for (const std::string& card : cards)
            quoted.push_back("«" + card + "»");
        add_to_list(names, title + ' ' + first_of(quoted, told), "; ");
    }
    return names;
}

// Those that are cut alike can't be told apart where the rest isn't printed.
static std::string of_long_names(const LongNames& names)
{
    // One beginning with 1 article and another with 3 make 4 articles with long names, of which 3
    // are alike.
    int all = 0, alike = 0;
    for (const auto& [name, articles] : names) {
        all += articles;
        alike += articles > 1 ? articles : 0;
    }
    std::string words = MGetString(text_id::TXLG, {std::to_string(all)});
    if (alike > 0)
        words += ' ' + MGetString(text_id::TXLU, {std::to_string(alike)});
    if (!company_status()[SYST::prints_long_description])
        words += ' ' + MGetString(text_id::TXLP);
    return words;
}

void tell_outcome(const CardText::Outcome& cards, const Ending& ending)
{
    // This branch must return before the texts below, which are meant for a person. The import is
    // noted even without errors; refused cards are told apart from that, with their logs.
    if (ending.by == ImportedBy::program) {
        note_import(ending.archive, cards.imported, cards.errors, cards.warnings);
        if (cards.errors > 0)
            tell_refused(cards.errors, cards.error_logs);
        return;
    }
    std::string outcome = counts_in_words(cards, ending);
    const auto add = [&](const std::string& more) { outcome += "\n\n" + more; };
    // A count of zero adds no paragraph, so an uneventful import stays short.
    const auto add_count = [&](int count, Code text) {
        if (count > 0)
            add(MGetString(text, {std::to_string(count)}));
    };
    // Of 10 imported cards with 3 created, 7 are told as changed. `created` must be part of
    // `imported`, or the second number is negative.
    if (cards.imported > 0 && ending.does == TextImport::Does::store)
        add(MGetString(
            text_id::TXNW, {std::to_string(cards.created), std::to_string(cards.imported - cards.created)}));
    add_count(ending.opened_articles, text_id::TXOS);
    if (ending.counted_articles > 0 && !ending.only_checked)
        add(MGetString(text_id::TXCO, {std::to_string(ending.counted_articles)}));
    add_count(ending.paid_items, text_id::TXPD);
    add_count(cards.marked, text_id::TXMA);
    add_count(ending.restored, text_id::XQRB);
    add_count(ending.replaced.removed, text_id::TXRD);
    if (!ending.replaced.used.empty())
        add(MGetString(text_id::TXRU, {first_of(ending.replaced.used, 5, "\n")}));
    // The first character is a separator that isn't shown. On an empty text substr(1) would throw,
    // hence the condition.
    if (!ending.left_behind.empty())
        add(ending.left_behind.substr(1));
    if (!ending.long_names.empty())
        add(of_long_names(ending.long_names));
    if (!ending.missing.empty())
        add(MGetString(text_id::TXMN, {names_of(ending.missing)}));
    add_count(cards.known, text_id::TXUN);
    add_count(cards.changed_here, text_id::TXCH);
    add_count(cards.deleted_here, text_id::TXDH);
    add_count(cards.made_by_others, text_id::TXMB);
    add_count(cards.rewritten, text_id::TXRT);
    if (ending.only_checked)
        add(MGetString(text_id::TXCK));
    // A stopped import of the opening stock that has written something has a text of its own, so
    // this case must come first. In the others, the last line is told only when cards were stored
    // and the line is known; a check or a removal gets the plain text.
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
    // The reason that many refused cards share. It is left out where the missing cards of the same
    // title were already listed above, which says the same with their names.
    const CardImport::CommonRefusal& refusal = cards.common_refusal;
    constexpr std::int32_t of_missing[]
        = {refusal::named_card_missing, refusal::not_in_archive, refusal::not_in_table};
    const bool is_told
        = ending.missing.contains(refusal.title) && std::ranges::count(of_missing, refusal.reason) > 0;
    if (refusal.cards > 0 && !refusal.words.empty() && !is_told)
        add(MGetString(text_id::TXRF, {std::to_string(refusal.cards), refusal.words}));
    // Warnings or errors without a named log get a remark that there is none; one of the two is
    // enough.
    const bool lacks_log = (cards.warnings > 0 && names_of(cards.warning_logs).empty())
        || (cards.errors > 0 && names_of(cards.error_logs).empty());
    if (lacks_log)
        add(MGetString(text_id::TXNL));
    const auto add_logs = [&](const std::vector<FileSpec>& logs, Code beside, Code elsewhere) {
        // This also protects logs.front() from an empty list.
        if (names_of(logs).empty())
            return;
        // Only the first log is compared with the imported file, so logs of one kind are expected
        // in one place. Beside the file their names suffice; elsewhere the first is given with its
        // whole path.
        const bool is_beside = FAResolveFileSpec(logs.front()) == FAResolveFileSpec(ending.file);
        add(is_beside ? MGetString(beside, {names_of(logs)}) : MGetString(elsewhere, {logs.front()}));
    };
    if (cards.warnings > 0)
        add_logs(cards.warning_logs, text_id::TXWA, text_id::TXWE);
    // Without an error log there is nothing to offer along with the text. Otherwise the paragraph
    // on errors comes last, and the logs are handed over with it.
    if (cards.errors == 0 || names_of(cards.error_logs).empty())
        return say_outcome(outcome);
    add_logs(cards.error_logs, text_id::TXER, text_id::TXEE);
    tell_with_logs(outcome, cards.error_logs);
}

std::string first_of(std::span<const std::string> names, std::size_t told, std::string_view between)
{
    std::string first;
    for (const std::string& name : names | std::views::take(told))
        add_to_list(first, name, between);
    // "…" appears only when names were left out: 5 names with `told` 5 have none.
    return names.size() > told ? first + "…" : first;
}

// What somebody has typed under a name that he has spelt otherwise would stay out without a word.
bool goes_on_without(std::vector<std::string> columns)
{
    // unique drops only equal neighbours, so the names must be sorted first. A column that occurs
    // twice is then asked about once.
    std::ranges::sort(columns);
    columns.erase(std::ranges::unique(columns).begin(), columns.end());
    // With no such column the import goes on without a question. The number told is the whole
    // size, so that none of them is hidden behind "…".
    return columns.empty()
        || agreed(MGetString(text_id::TXNC, {first_of(columns, columns.size())}), "&Importa le altre");
}

static std::string counted(const std::vector<std::string>& names)
{
    // Seven names give "7 (A, B, C, D, E…)".
    return std::to_string(names.size()) + " (" + first_of(names, 5) + ')';
}

bool wants_prices_off(const std::vector<std::string>& names)
{
    // No names, no question, and the answer is no: the prices stay.
    return !names.empty()
        && agreed(MGetString(text_id::TXPO, {counted(names)}), "&Togli i prezzi", "&Lascia i prezzi");
}

bool wants_listed_back(const std::vector<std::string>& names)
{
    return !names.empty()
        && agreed(
            MGetString(text_id::TXRV, {counted(names)}), "&Riporta i valori del file", "&Lasciale come sono");
}

bool wants_changed_deleted(const std::vector<std::string>& names)
{
    // Asks even when the list is empty, unlike wants_prices_off, so call it with at least one
    // name. The same holds for wants_deleted_back.
    return agreed(MGetString(text_id::TXED, {std::to_string(names.size()), first_of(names, 5, "\n")}),
        "&Elimina lo stesso", "&Lasciale in archivio");
}

bool wants_deleted_back(const std::vector<std::string>& names)
{
    return agreed(
        MGetString(text_id::TXLB, {first_of(names, 5)}), "&Rimettile in archivio", "&Lasciale eliminate");
}

}

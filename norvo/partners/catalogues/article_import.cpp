/*
 * Brings the lines of a supplier's catalogue into the article cards, in a pass that either checks
 * or writes, and reports what became of them. For a line to be taken, the card is looked up, the
 * caller's fill changes it, the result is saved through cards, and tell reports the outcome; a
 * removal takes a similar path. While checking, the outcome of earlier lines is kept in memory, so
 * that a later line about the same code meets the card as those lines left it. end has to follow
 * the last line, since it settles the cards and corrects the report.
 */
#include "norvo/partners/catalogues/article_import.h"

#include "common/catalogues.h"
#include "database/postings/tables.h"
#include "database/shared_keys.h"
#include "kt4/base/format.h"
#include "kt4/base/text.h"
#include "norvo/cards/deletion.h"
#include "norvo/cards/held_card.h"
#include "norvo/cards/named_codes.h"
#include "norvo/exchange/link_settings.h"
#include "norvo/partners/catalogues/terms.h"
#include "norvo/session/alerts.h"
#include "norvo/session/company_records.h"
#include "norvo/session/company_turns.h"
#include "norvo/session/error_file.h"
#include "norvo/warehouse/article_pricing.h"
#include "records/TBMA.h"
#include "rules/stock.h"

namespace norvo {

// ---- What of a record a file may change: not what the database keeps at its beginning, and no stock

static constexpr std::size_t first_own = DBMG::MGCD.offset;
// The part a file may change stops where the committed quantity begins. A field placed after that
// point is neither copied from the model nor remembered between lines.
static constexpr std::size_t end_of_own(DBMG::Stored)
{
    return DBMG::committed.offset;
}
// These cards carry no stock figures, so their own part runs to the end of the record. The
// parameter serves only to choose between the two overloads.
static constexpr std::size_t end_of_own(DBMI::Stored)
{
    return DBMI::Stored::length;
}

template <class Of> static std::span<const std::byte> own_part(const Record<Of>& card)
{
    // Both kinds of card are cut at the offset of DBMG's code, so the own part of DBMI has to
    // begin at the same offset.
    return card.bytes().subspan(first_own, end_of_own(Of {}) - first_own);
}

// The length isn't checked: the part must come from own_part of the same kind of card, or it would
// fill the wrong fields or run past the record.
template <class Of> static void put_own_part(std::span<const std::byte> part, Record<Of>& card)
{
    std::ranges::copy(part, card.bytes().subspan(first_own).begin());
}

// ---- What new cards begin as

// Codes name the model alone, and its sale prices are no other article's.
static Record<DBMG::Stored> read_model()
{
    Record<DBMG::Stored> model;
    // Without a model article on file the record stays empty, and the defaults further down still
    // apply.
    if (const auto stored = find_record(DBMG::by_code(dati_conf_qvlk().text(LinkSettings::model_article))))
        put_own_part<DBMG::Stored>(own_part<DBMG::Stored>(stored), model);
    // Left in place, these codes would make every new article answer to the model's barcode and
    // alternative code.
    for (const auto& code : {DBMG::MGCD, DBMG::alternative_code, DBMG::barcode, DBMG::service_code})
        model.set(code, "");
    // The model's suppliers stay, but their code and price for the model say nothing about another
    // article.
    for (const auto& place : DBMG::supplier)
        model[place].set(DBMG::Supplier::own_code, "").set(DBMG::Supplier::price, rules::LireEuro());
    for (const auto& price :
        {DBMG::sale_price, DBMG::price_with_vat, DBMG::next_price, DBMG::sale_offer, DBMG::purchase_offer})
        model.set(price, {});
    // The days go together with the prices and offers cleared above, which would otherwise leave
    // periods without a price.
    for (const auto& day : {DBMG::next_price_from, DBMG::sale_offer_from, DBMG::sale_offer_to,
             DBMG::purchase_offer_from, DBMG::purchase_offer_to, DBMG::supplier_asked_on})
        model.set(day, 0);
    model.set(DBMG::supplier_has, rules::Dec()).set(DBMG::supplier_expects, rules::Dec());
    model.set(DBMG::obsolete, false);
    // The VAT code and the accounts fall back to the general ones only where the model leaves them
    // blank, so this has to come after the copy.
    if (model.blank(DBMG::vat_code))
        model.set(DBMG::vat_code, catalogue_vat_code());
    if (model.blank(DBMG::sales_account))
        model.set(DBMG::sales_account, fixed_codes()[TBXF::article_sales_account]);
    if (model.blank(DBMG::purchase_account))
        model.set(DBMG::purchase_account, fixed_codes()[TBXF::article_purchase_account]);
    // A new card is of the normal kind even if the model is of another.
    return model.set(DBMG::kind, DBMG::normal);
}

// The same setting names the model, but it is looked up among the DBMI cards. Only the VAT code
// has a default to fall back on.
static Record<DBMI::Stored> read_unwanted_model()
{
    Record<DBMI::Stored> model;
    if (const auto stored = find_record(DBMI::by_code(dati_conf_qvlk().text(LinkSettings::model_article))))
        put_own_part<DBMI::Stored>(own_part<DBMI::Stored>(stored), model);
    if (model.blank(DBMI::vat_code))
        model.set(DBMI::vat_code, catalogue_vat_code());
    return model;
}

// Both models are read once, so a change to a model card counts from the next import on.
ArticleImport::ArticleImport(Writing pass)
    : made(pass)
    , pass(pass)
    , cards(*getnamedarchinfo(DBMG::code), {}, pass)
    , report(ImportReport::Of::articles, pass)
    , model(read_model())
    , unwanted_model(read_unwanted_model())
{
}

void ArticleImport::read_from(const std::string& name, const std::string& folder)
{
    report.source = MGetString(text_id::CTFI, {name, folder});
}

// ---- One line

template <class Of> static Found<Of> find_sought(const Sought<Of>& sought)
{
    // An empty code is answered as not found without a lookup, so the line is treated as one for a
    // new card.
    return sought.code.empty() ? Found<Of> {{}, database::code::key_not_found}
                               : find_in_use(as_on_file(sought.key, sought.code));
}

// Why a code that the line brought names no card. What stood there before isn't the file's fault.
template <class Of> static Result missing_new_code(const Record<Of>& before, const Record<Of>& now)
{
    // The codes already on the card are made known first, so missing can only name one that this
    // line brought.
    NamedCodes codes(NamedCodes::Numbers::pass);
    codes.are_there(Of::code, before.bytes());
    const auto missing = codes.missing(Of::code, now.bytes());
    return missing ? code_missing_in(missing->archive) : 0;
}

// Empty for a new card, whose earlier record has no code, and for an unchanged price. Only the
// euro amounts are compared: from 10 to 12 gives a text with both.
static std::string changed_price(const Record<DBMG::Stored>& now, const Record<DBMG::Stored>& before)
{
    const rules::Dec was = before[DBMG::sale_price].euro;
    const rules::Dec is = now[DBMG::sale_price].euro;
    return before.blank(DBMG::MGCD) || is == was
        ? ""
        : MGetString(text_id::CTPR, {grouped(was.text()), grouped(is.text())});
}

static ImportReport::Line described(const Record<DBMG::Stored>& now, const Record<DBMG::Stored>& before)
{
    return {.article = now[DBMG::MGCD],
        .reason = changed_price(now, before),
        .description = now[DBMG::description],
        .before = before[DBMG::description],
        .alternative_code = now[DBMG::alternative_code]};
}

static ImportReport::Line described(const Record<DBMI::Stored>& now, const Record<DBMI::Stored>& before)
{
    return {.article = now[DBMI::MGCD],
        .description = now[DBMI::description],
        .before = before[DBMI::description],
        .alternative_code = now[DBMI::alternative_code]};
}

// Finds or starts the card, lets fill change it, saves it and reports the line. The result is the
// article's code, or empty if the line was refused or passed over.
template <class Of>
std::string ArticleImport::take_card(const Sought<Of>& sought, Unknown unknown, const Fill<Of>& fill,
    const Record<Of>& model, Remembered& earlier)
{
    const Found<Of> stored = find_sought(sought);
    const auto remembered = earlier.find(utf8_to_capitals(sought.code));
    const bool is_remembered = remembered != earlier.end() && remembered->second;
    const bool is_gone = remembered != earlier.end() && !remembered->second;
    // What earlier lines did outweighs the database. If one line deleted A1 and a later one lists
    // it again, the entry for A1 is there but empty, so the card counts as new although the
    // database still has it. A failed lookup isn't a missing card, and write returns its error.
    const bool is_new = !is_remembered && (is_gone || stored.missing());
    // This leaves without a report, while the next case is reported as not found.
    if (is_new && unknown == Unknown::is_passed_over)
        return {};
    if (is_new && unknown == Unknown::is_named) {
        tell(ImportOutcome::unchanged, {.article = sought.code, .description = MGetString(text_id::CTNF)}, 0);
        return {};
    }

    // Kept outside the lambdas because the report needs them after the save. They stay blank if
    // write fails before change has run.
    Record<Of> before;
    Record<Of> now;
    int trend = 0;
    const auto change = [&](Record<Of>& card) -> Result {
        if (is_new)
            put_own_part<Of>(own_part(model), card);
        else if (is_remembered)
            put_own_part<Of>(*remembered->second, card);
        // Copied after the model or the remembered state is in, so what those brought isn't taken
        // for a change made by this line.
        const Record<Of> begun = card;
        if (!is_new)
            before = begun;
        CardLine<Of> changed {card, begun, is_new};
        const Result filled = fill(changed);
        now = card;
        trend = changed.trend;
        if (!filled.ok())
            return filled;
        made.leave_out_tried(card);
        return missing_new_code(begun, card);
    };
    const auto write = [&](ImportOutcome& done) -> Result {
        done = is_new ? ImportOutcome::imported : ImportOutcome::changed;
        if (stored.failed())
            return stored.result;
        if (stored) {
            // The lock lives to the end of this block, so nobody else can alter the card between
            // its restoring and its change.
            RecordLock lock;
            if (const Result held = hold_card(Of::code, stored.id, lock); !held.ok())
                return held;
            // The supplier has it again.
            if (stored[any_card::deleted] && unknown == Unknown::is_created)
                if (const Result restored = ZRTKillDeleting(Of::code, stored.id); !restored.ok())
                    return restored;
            return change_card<Of>(stored.id, change);
        }
        // Not only new cards come here: in a check, a card that an earlier line would have created
        // is remembered but not stored. It is filled from memory and added on trial, and the
        // report calls it changed.
        Record<Of> card;
        const Result changed = change(card);
        return changed.ok() ? add_card(card) : changed;
    };
    const ImportOutcome outcome = cards.take(sought.code, write);
    const bool is_taken = outcome != ImportOutcome::refused;
    made.settle(is_taken);
    // The key is the code that the card now bears, in capitals, so a later line finds it however
    // it writes the letters.
    if (is_taken && pass == Writing::check) {
        const auto part = own_part(now);
        earlier[utf8_to_capitals(now[sought.field])] = std::vector(part.begin(), part.end());
    }
    ImportReport::Line said = described(now, before);
    // If the card was never filled, or a new one was refused, the report shows the code as the
    // file gave it.
    if (said.article.empty() || (is_new && !is_taken))
        said.article = sought.code;
    said.trend = trend;
    const std::string article = is_taken ? said.article : "";
    // A refused change leaves the old card as it was and is reported as unchanged; only a refused
    // new card is reported as refused.
    tell(is_taken || is_new ? outcome : ImportOutcome::unchanged, std::move(said), cards.reason);
    return article;
}

std::string ArticleImport::take(
    const Sought<DBMG::Stored>& sought, Unknown unknown, const Fill<DBMG::Stored>& fill)
{
    Record<DBMG::Stored> before, now;
    bool is_new = false;
    const auto fill_as_of_today = [&](ArticleLine& listed) {
        PriceOfToday price;
        // The price of today is settled before fill runs, so the file's price is compared with the
        // one that holds now. keep_former must follow fill, when the new price is in.
        price.take(listed.card);
        before = listed.before = listed.card;
        const Result filled = fill(listed);
        price.keep_former(listed.card);
        // A file that leaves a description empty doesn't wipe the one on an existing card.
        for (const auto& name : {DBMG::description, DBMG::receipt_description})
            if (!listed.is_new && listed.card.blank(name))
                listed.card.set(name, before[name]);
        now = listed.card;
        is_new = listed.is_new;
        return filled;
    };
    const std::string taken = take_card<DBMG::Stored>(sought, unknown, fill_as_of_today, model, articles);
    // Only an accepted change has a former price to keep; taken is empty when the line was
    // refused.
    if (!taken.empty() && !is_new)
        former_prices.add(before, now);
    return taken;
}

void ArticleImport::take(const Sought<DBMI::Stored>& sought, const Fill<DBMI::Stored>& fill)
{
    take_card(sought, Unknown::is_created, fill, unwanted_model, unwanted);
}

static bool is_traded_here(std::int32_t article)
{
    // The article has a record for each warehouse under the same number. One is enough: nothing in
    // the first and 3 on order in the second makes it traded.
    for (const auto& warehouse : scan(TBMA::by_code())) {
        const auto there = record_by_id<DBMG::Stored>(article, get_magaref_from_code(warehouse[TBMA::MACD]));
        if (there[DBMG::committed].sign() > 0 || there[DBMG::on_order].sign() > 0
            || database::holds_goods(rules::stock_on_hand(there)))
            return true;
    }
    return false;
}

// Marked as deleted it could be neither sold nor delivered, in any company that has it.
static Result is_traded(std::int32_t article)
{
    return in_any_sharing_company(SYST::own_articles, [article] { return is_traded_here(article); });
}

// One that others need is only marked, and can be found again.
void ArticleImport::remove(const Sought<DBMG::Stored>& sought)
{
    const auto stored = find_sought(sought);
    const auto remembered = articles.find(utf8_to_capitals(sought.code));
    // An entry left by an earlier line decides alone; the database is asked only if there is none.
    const bool is_gone = remembered != articles.end() ? !remembered->second : stored.missing();
    if (is_gone)
        return tell(ImportOutcome::not_deleted,
            {.article = sought.code, .description = MGetString(text_id::CTNF)}, 0);
    const archinfo& archive = *getnamedarchinfo(DBMG::code);
    Record<DBMG::Stored> known = stored;
    // An empty entry has already returned as gone, so there is a remembered state to read here.
    if (remembered != articles.end())
        put_own_part<DBMG::Stored>(*remembered->second, known);
    // A card already marked as deleted, or one that exists only in memory, is spared the search
    // through companies and warehouses.
    const Result traded = stored && !stored[any_card::deleted] ? is_traded(stored.id) : Result(0);
    if (traded != 0) {
        ImportReport::Line said = described(known, known);
        said.reason = MGetString(text_id::CTTR);
        // A positive result only means that the article is traded and is no error, so 1 becomes 0
        // and the reason above stands. A negative one is a failure, and tell puts its words in
        // place of that reason.
        return tell(ImportOutcome::not_deleted, std::move(said), std::min(traded.code, 0));
    }
    // Asked before the removal, because the outcome alone doesn't tell a card that is gone from
    // one that is only marked.
    const bool stays = stored && others_need(archive, stored.id);
    // A failed lookup is refused with its own error. A card known only from an earlier line of the
    // check has nothing stored to remove, so it counts as deleted at once.
    const ImportOutcome outcome = stored.failed() ? cards.refuse(stored.result, sought.code)
        : stored                                  ? cards.remove(stored.bytes(), sought.code)
                                                  : ImportOutcome::deleted;
    // The entry is emptied, not erased: without it a later line would go by the database, where
    // the card still stands.
    if (outcome == ImportOutcome::deleted && pass == Writing::check && !stays)
        articles[utf8_to_capitals(sought.code)].reset();
    ImportReport::Line said = described(known, known);
    if (outcome == ImportOutcome::deleted && stays)
        said.reason = MGetString(text_id::CTMA);
    // A card that stays because others need it is reported as changed, and anything short of a
    // deletion as not deleted.
    tell(outcome != ImportOutcome::deleted ? ImportOutcome::not_deleted
            : stays                        ? ImportOutcome::changed
                                           : outcome,
        std::move(said), cards.reason);
}

void ArticleImport::refuse(const std::string& code, std::int32_t reason)
{
    tell(ImportOutcome::refused, {.article = code}, reason);
}

void ArticleImport::note(std::string reason)
{
    // An outcome without a name, added past tell, so a note neither raises the count of lines nor
    // carries a line number.
    constexpr ImportOutcome none {};
    report.add(none, {.reason = std::move(reason)});
}

// The outcomes that count as success: tell gives them no error text, and end adds them up.
static constexpr ImportOutcome taken[]
    = {ImportOutcome::imported, ImportOutcome::changed, ImportOutcome::deleted};

static std::string why_refused(std::int32_t reason)
{
    const std::string words = failure_in_words(reason);
    return words.empty() ? get_cm_error_message(reason) : words;  // a code that isn't on file
}

void ArticleImport::tell(ImportOutcome outcome, ImportReport::Line said, std::int32_t reason)
{
    ++lines;
    said.number = line;
    // The reason of a success is left alone, since it may hold the price change that the line is
    // to show.
    if (reason != 0 && std::ranges::count(taken, outcome) == 0)
        said.reason = why_refused(reason);
    report.add(outcome, std::move(said));
}

Result ArticleImport::end()
{
    const Result ended = cards.end();
    left = former_prices.left_behind();
    // The text begins with a character that isn't part of the note, so it is cut off.
    if (!left.empty())
        note(left.substr(1));
    if (ended.ok())
        return 0;
    int told = 0;
    // If the end fails, some lines already reported as taken weren't kept. With 120 reported and
    // 100 in cards.imported, 20 are taken back, with the failure as their reason.
    for (const ImportOutcome outcome : taken)
        told += report.count(outcome);
    report.take_back(told - cards.imported, failure_in_words(ended));
    return ended;
}

}

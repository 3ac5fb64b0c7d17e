/*
 * Replaces one code with another in a chosen field of the selected cards of one archive. The panel
 * offers the titles that coded_fields finds, and field_of turns the choice back into a field
 * through the same list, so the order of that list must be the same both times. Before a run,
 * check tries the new code on a blank card as if it were typed there. The run then walks the cards
 * in one transaction, changes those that hold the old code together with the values that depend on
 * it, and names at the end the ones that couldn't be written.
 */
#include "norvo/warehouse/jobs/code_variation.h"

#include "common/errors.h"
#include "common/ledger.h"
#include "database/records.h"
#include "database/transaction.h"
#include "norvo/accounting/banks.h"
#include "norvo/cards/codes.h"
#include "norvo/cards/open_card.h"
#include "norvo/prints/job.h"
#include "norvo/session/columns.h"
#include "norvo/session/records.h"
#include "norvo/warehouse/article_pricing.h"
#include "norvo/warehouse/failure_log.h"
#include "norvo/warehouse/jobs/some_codes.h"
#include "records/DBBA.h"
#include "records/DBCF.h"
#include "records/DBMG.h"
#include "records/DBPE.h"
#include "records/DBSK.h"
#include "rules/bank_account.h"
#include "rules/stock.h"

#include <optional>

namespace norvo {

using Options = VARC::Options;

namespace {

// Each archive has its own option for the chosen field, reached through chosen_field, so a choice
// made for one isn't taken for another. The key gives the limits of the walk and the name of a
// card in messages.
struct VariedArchive {
    Code code;
    Field key;
    std::int32_t Options::*chosen_field;
    int type_of_card = 0;  // that has such fields; 0: any
};

// In the order of the panel's choice.
constexpr VariedArchive nomi[] = {
    {DBCF::code, DBCF::CFCD, &Options::party_field},
    {DBSK::code, DBSK::code_of_account, &Options::account_field, lskl::sub_account},
    {DBPE::code, DBPE::PECD, &Options::payee_field},
    {DBMG::code, DBMG::MGCD, &Options::article_field, DBMG::normal},
};

}

// Keeps the text columns whose codes belong to another archive, in the order of the columns. Of
// columns with the same title the first stays; place_of relies on this when it takes the first
// supplier to stand for them all.
std::vector<CodedField> coded_fields(Code archive)
{
    const archinfo* known = getnamedarchinfo(archive);
    if (!known)
        return {};
    std::vector<CodedField> fields;
    for (const IndexColumn& column : fill_desclist_from_card(*known)) {
        const Kt2DataItem& item = column.item;
        const Code other = archive_of_codes(*known, column);
        const bool is_there = std::ranges::count(fields, column.title, &CodedField::title) > 0;
        if (!other || item.type != item_type::text || is_there)  // an article's three suppliers are one
            continue;
        fields.push_back({column.title, {item.id, item.offset, item.length, item.type}, other});
    }
    return fields;
}

static const VariedArchive& archive_of(const Options& wanted)
{
    return nomi[static_cast<int>(wanted.archive) - 1];
}

static std::optional<CodedField> field_of(const Options& wanted)
{
    const VariedArchive& archive = archive_of(wanted);
    const std::vector<CodedField> fields = coded_fields(archive.code);
    // The choice counts from 1, and 0 is taken as 1: choice 3 is fields[2]. A place beyond the
    // list gives none, which is what happens for an archive without such fields.
    const auto place = static_cast<std::size_t>(std::max(wanted.*archive.chosen_field, 1) - 1);
    return place < fields.size() ? std::optional(fields[place]) : std::nullopt;
}

// None for an empty text.
static std::vector<std::byte> as_stored(std::string_view text, const Field& field)
{
    std::vector<std::byte> bytes(text.empty() ? 0 : field.length);
    stored::put_text(bytes, text);
    return bytes;
}

static void take_bank(RecordRef<DBCF::Stored> party)
{
    // Without a known bank or an account number there is nothing to work the control characters
    // out from, and the party stays as it is.
    const auto bank = find_record(DBBA::by_code(party[DBCF::CFCB]));
    if (!bank || party.blank(DBCF::CFCC))
        return;
    const rules::Iban account = rules::account_at(bank, party[DBCF::CFCC], party[DBCF::CFIC]);
    party.set(DBCF::CFII, account.cin).set(DBCF::CFIC, account.check_digits);
}

// An article's supplier is the one with that code, or the current one.
static stored::Place place_of(
    const Field& field, Code archive, std::span<std::byte> record, std::string_view code)
{
    // For any field but the supplier the place is fixed by the field itself.
    if (archive != DBMG::code || field.offset != DBMG::supplier[0].offset)
        return field.in(record);
    // If no supplier is found the first one is taken. The caller still compares its text with the
    // old code, so a card that doesn't match is left alone.
    const auto place = rules::place_of_supplier(RecordView<DBMG::Stored>(record), code);
    return DBMG::Supplier::party.in(DBMG::supplier[place.value_or(0)].in(record));
}

// As on the card: another rate makes another price with VAT, and another bank another IBAN.
static void follow_code(Code archive, const Field& field, std::span<std::byte> record)
{
    // Runs after the new code is in the record, because take_bank looks the bank up by the code it
    // finds there.
    if (archive == DBCF::code && field.id == DBCF::CFCB.id)
        take_bank(RecordRef<DBCF::Stored>(record));
    if (archive != DBMG::code || field.id != DBMG::vat_code.id)
        return;
    const RecordRef<DBMG::Stored> article(record);
    if (rules::is_normal_article(article))
        SetMgp_ivainc_file(article);
}

// A group of accounts has no line in the balance sheet, nor a kit a supplier: theirs aren't empty. All
// articles have a category.
static bool may_lack(Code archive, const Field& field, ConstBytes record)
{
    // Asked only when the old value is empty, that is when blanks are being filled: without it a
    // group of accounts would get a code meant for sub-accounts.
    if (archive == DBSK::code)
        return RecordView<DBSK::Stored>(record)[DBSK::level] != lskl::sub_account;
    return archive == DBMG::code && field.id != DBMG::category.id
        && !rules::is_normal_article(RecordView<DBMG::Stored>(record));
}

static Result variazione_codici(const Options& wanted, const Field& field, Job& job)
{
    const VariedArchive& archive = archive_of(wanted);
    // One buffer for the whole walk: next() overwrites it, so the place found in it below holds
    // only for the card of that round.
    std::vector<std::byte> record(getnamedarchinfo(archive.code)->record_length);
    int varied = 0;
    SomeCodes failed;
    Transaction transaction;
    database::Walk cards(
        archive.code, 1, as_stored(wanted.cards.from, archive.key), as_stored(wanted.cards.to, archive.key));
    // A 0 ends the walk, at the last card or on a failure; cards.result() tells which after the
    // loop.
    while (const std::int32_t number = cards.next(record)) {
        const std::string code = stored::text(archive.key.in(ConstBytes(record)));
        // Stopping only leaves the loop: the cards varied until then are still committed, and the
        // outcome says that it was interrupted.
        if (!job.step(code))
            break;
        const stored::Place value = place_of(field, archive.code, record, wanted.old_value);
        // The whole text must be equal: varying A1 leaves A10 alone.
        if (stored::text(value) != wanted.old_value || !wanted.conditions.pass(archive.code, record)
            || (wanted.old_value.empty() && may_lack(archive.code, field, record)))
            continue;
        stored::put_text(value, wanted.new_value);
        follow_code(archive.code, field, record);
        // A card that can't be written doesn't stop the others: it is logged, named in the
        // outcome, and the rest is committed.
        const Result written = ZRTPutRecordFromRecID(archive.code, number, record);
        log_failure(archive.code, written, FailedAt::code_variation, code);
        if (written.ok())
            ++varied;
        else
            failed.add(code);
    }
    // If the walk itself failed there is no commit, not even for the cards already written, and no
    // count is told.
    if (const Result done = cards.result().ok() ? transaction.commit() : cards.result(); !done.ok())
        return done;
    job.finish("Schede variate: " + std::to_string(varied) + "."
        + (job.stopped() ? " Hai interrotto prima dell'ultima." : "")
        + failed.sentence("Non sono state scritte"));
    return 0;
}

static std::string in_words(const std::string& code)
{
    return code.empty() ? "un campo vuoto" : code;
}

Result CodeVariationPanel::run(const Options& wanted)
{
    const std::optional<CodedField> varied = field_of(wanted);
    if (!varied) {
        say_outcome("Questo archivio non ha campi con un codice.");
        return 0;
    }
    if (wanted.new_value == wanted.old_value) {
        say_outcome("Il nuovo codice è uguale al vecchio: non c'è nulla da variare.");
        return 0;
    }
    Job job(Options::code,
        varied->title + ": Norvo sostituisce " + in_words(wanted.old_value) + " con "
            + in_words(wanted.new_value) + " nelle schede scelte.",
        get_num_in_file(archive_of(wanted).code));
    return job ? variazione_codici(wanted, varied->field, job) : Result(database::code::cancelled);
}

void CodeVariationPanel::start()
{
    for (const VariedArchive& archive : nomi) {
        std::vector<std::string> titles;
        for (const CodedField& field : coded_fields(archive.code))
            titles.push_back(field.title);
        // The option still gets one title to show; field_of finds no field for it, and run says
        // so.
        if (titles.empty())
            titles.emplace_back("Nessuno");
        offer(options.*archive.chosen_field, std::move(titles));
    }
}

void CodeVariationPanel::rules()
{
    // Comparing addresses works because archive_of answers a reference into nomi itself. Only the
    // field choice of the chosen archive is shown.
    for (const VariedArchive& archive : nomi)
        show(options.*archive.chosen_field, &archive == &archive_of(options));
    ask_conditions_of({archive_of(options).code});
    if (const std::optional<CodedField> varied = field_of(options))
        for (const std::string* code : {&options.old_value, &options.new_value})
            look_up(*code, GetExtraDBDataList(varied->field.id, varied->refers_to));
}

// What it would say to who types the code there: it may be marked as deleted, or stand for a group.
static std::int32_t answer_of_card(const VariedArchive& archive, Code field, std::string_view code)
{
    // A new card is opened only to hear what it answers to the code; nothing here stores it. It
    // has the type that owns such fields, as a sub-account does among the accounts.
    OpenCard card(*getnamedarchinfo(archive.code));
    card.start_new(archive.type_of_card);
    if (!card.logic->has(field))
        return 0;
    card.logic->set_text(field, code);
    return card.field_changed(field);
}

static Refusal cfp_variaz_cod(const Options& options)
{
    const std::optional<CodedField> varied = field_of(options);
    // An empty new code needs no card to exist: it empties the field. A missing field is left for
    // run to tell.
    if (!varied || options.new_value.empty())
        return {};
    const std::vector<std::byte> code = as_stored(options.new_value, varied->field);
    const auto knows = [&code](Code archive) { return ZRTKeyExists(archive, 1, code); };
    // A code longer than the field doesn't read back the same: in a field of 6, ABCDEFGH can't be
    // kept whole, and it is refused even if the archive has a card ABCDEF. One of the archives
    // knowing the code is enough.
    const bool exists = stored::text(code) == options.new_value
        && std::ranges::any_of(GetExtraDBDataList(varied->field.id, varied->refers_to), knows);
    const std::int32_t answer = exists
        ? answer_of_card(archive_of(options), varied->field.id, options.new_value)
        : refusal::not_in_archive;
    // An answer that refuses() doesn't count as a refusal lets the code through.
    return {refuses(answer) ? answer : 0, options.new_value};
}

Refusal CodeVariationPanel::check()
{
    return cfp_variaz_cod(options);
}

}

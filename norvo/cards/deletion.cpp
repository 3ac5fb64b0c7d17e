/*
 * Deletes cards, or marks those that others need, and takes such marks away again. DBXDeleteFiles
 * looks at the card, asks, and has delete_card look again inside a transaction; if anything
 * differs by then, nothing is deleted and the question comes back with the new facts.
 * dbx_do_deletefiles uses delete_card without a question or a second look.
 */
#include "norvo/cards/deletion.h"

#include "common/cards.h"
#include "common/meanwhile.h"
#include "database/records.h"
#include "database/transaction.h"
#include "norvo/cards/card.h"
#include "norvo/cards/common_lists.h"
#include "norvo/cards/handed_over.h"
#include "norvo/cards/list_view.h"
#include "norvo/session/alerts.h"
#include "norvo/session/fingerprint.h"

#include <functional>
#include <optional>

namespace norvo {

// `check` has the last word, where nobody else can write any more.
static Result delete_card(
    const archinfo& archive, std::int32_t record, const std::function<Result()>& check = {})
{
    const auto logic = get_extra_proc(archive.code);
    logic->archive = &archive;
    logic->before_delete(record);
    Result deleted;
    {
        // Only a check needs the transaction. Without one, deleted is still the empty Result,
        // which counts as ok, and the deletion goes ahead.
        std::optional<Transaction> alone;
        if (check) {
            alone.emplace();
            deleted = check();
        }
        if (deleted.ok())
            deleted = ZRTDeleteArc(archive.code, record);
        if (const Result stored = alone && deleted.ok() ? alone->commit() : Result(); !stored.ok())
            deleted = stored;
    }
    if (deleted.ok()) {
        logic->after_delete();
        table_changed(archive.code);
    }
    return deleted;
}

Result dbx_do_deletefiles(const archinfo& archive, std::int32_t record)
{
    return delete_card(archive, record);
}

bool others_need(const archinfo& archive, std::int32_t record)
{
    return ZRTAskDelete(archive.code, record) == others_need_it;
}

static bool agreed_for(
    const archinfo& archive, std::int32_t record, const std::string& question, std::string_view verb)
{
    std::vector<std::byte> stored(static_cast<std::size_t>(archive.record_length));
    const bool read = ZRTGetArchFromRecID(archive.code, record, stored).ok();
    list_logic(archive.code).reads_anew();
    // A card that can't be read is asked about without its name.
    const std::string name = read ? ": " + record_name(archive, stored) : std::string();
    return agreed(std::string(archive.definition->name) + name + "\n\n" + question, verb);
}

namespace {

// What the question about a deletion rests on.
struct ToDelete {
    Result allowed;
    Result answer;
    Fingerprint card;

    // A new warning, another answer or another content is each enough to make two looks differ.
    bool operator==(const ToDelete&) const = default;
};

}

static ToDelete look_at(const archinfo& archive, std::int32_t record)
{
    ToDelete found {.allowed = get_extra_proc(archive.code)->may_delete(record)};
    // A refusal by the archive's own logic becomes the answer, and the database isn't asked.
    found.answer = pgmcode_is_ok(found.allowed).ok() ? ZRTAskDelete(archive.code, record) : found.allowed;
    if (database::CardImage card; database::read_card_image(archive.code, record, card).ok())
        found.card.add(card);
    return found;
}

static bool deletion_is_agreed(
    const archinfo& archive, std::int32_t record, const ToDelete& seen, bool was_changed)
{
    const bool is_only_marked = seen.answer == others_need_it;
    std::string question = MGetString(is_only_marked ? id("OKFD") : id("OKDE"));
    // Each of these goes in front of what is there, so with all three the user reads of the change
    // first, then the CHdl text, the warning and last the question itself.
    if (warns(seen.allowed))
        question = failure_in_words(seen.allowed) + " " + question;
    if (!as_it_left(archive, record).empty())
        question = MGetString(text_id::CHdl) + " " + question;
    if (was_changed)
        question = MGetString(text_id::DLch) + " " + question;
    return agreed_for(archive, record, question, is_only_marked ? "Se&gna" : "&Elimina");
}

// A card that a colleague changes while the question stands is asked about again, as it is now.
Result DBXDeleteFiles(const archinfo& archive, std::int32_t record)
{
    ToDelete seen = look_at(archive, record);
    // If others begin to need the card while the first question stands, the answer goes from, say,
    // 0 to 3: the check refuses, and the second round offers to mark the card in place of deleting
    // it.
    for (bool was_changed = false; seen.answer.ok(); was_changed = true) {
        if (!deletion_is_agreed(archive, record, seen, was_changed))
            return -1;
        ToDelete now;
        const Result deleted = delete_card(archive, record, [&] {
            now = look_at(archive, record);
            return now == seen ? Result() : Result(database::code::write_refused);
        });
        // With equal looks the check let the deletion through, so deleted is its real outcome.
        // Otherwise it holds only write_refused, which the user isn't told.
        if (now == seen)
            return tell_failure(deleted, MGetString(id("NODE")));
        seen = now;
    }
    return tell_failure(seen.answer, MGetString(id("NODE")));
}

Result DBXUnDeleteFiles(const archinfo& archive, std::int32_t record)
{
    if (!agreed_for(archive, record, MGetString(id("UNDE")), "&Ripristina"))
        return -1;
    return tell_failure(ZRTKillDeleting(archive.code, record), MGetString(id("NOUN")));
}

}

/*
 * Holds the kinds of files that cards can be written as in one list for the whole program, and
 * writes those that fit a given card. install_card_files fills the list, and the other functions
 * answer from what stands in it at that moment, so installing has to come first. send_card goes
 * through the fitting kinds twice, once to check and once to write, and tell_sent tells the person
 * how each writing went.
 */
#include "norvo/cards/card_files.h"

#include "common/cards.h"
#include "kt4/files/path.h"
#include "norvo/session/alerts.h"
#include "norvo/session/first_lines.h"
#include "norvo/session/session.h"

#include <algorithm>

namespace norvo {

static std::vector<CardFile> kinds;

void install_card_files(std::span<const CardFile> more)
{
    // A kind is known by its `write` function: installing the same one again changes nothing, and
    // the first entry keeps its place and title.
    for (const CardFile& file : more)
        if (!std::ranges::count(kinds, file.write, &CardFile::write))
            kinds.push_back(file);
}

static bool is_for(const CardFile& file, Code archive, stored::ConstPlace head)
{
    return file.archive == archive && file.applies(head);
}

bool has_card_files(Code archive)
{
    return std::ranges::count(kinds, archive, &CardFile::archive) > 0;
}

bool leaves_as_file(Code archive, stored::ConstPlace head)
{
    return std::ranges::any_of(kinds, [&](const CardFile& file) { return is_for(file, archive, head); });
}

std::string in_words(const SentFile& sent)
{
    std::string words = sent.said;
    if (!sent.path.empty())
        words += "\n" + FAResolveFileSpec(sent.path) + FAGetFileName(sent.path);
    if (!sent.left_out.empty())
        words += "\n\n" + MGetString(text_id::CFLO) + first_lines(sent.left_out);
    return words;
}

static Result tell_unsent(Code title, Result result, const SentFile& sent, const std::string& waiting = {})
{
    return tell_failure(result,
        MGetString(text_id::CFNO, {MGetString(title)}) + waiting + (sent.at.empty() ? "" : "\n" + sent.at));
}

bool tell_sent(Code title, Result result, const SentFile& sent)
{
    if (!tell_unsent(title, result, sent).ok())
        return false;
    GenericAlert(in_words(sent), 0, id("cont"));
    return true;
}

void send_card(Code archive, stored::ConstPlace head, std::int32_t card)
{
    // Copied once, so that the checks and the writing go over the same kinds in the same order.
    std::vector<CardFile> wanted;
    std::ranges::copy_if(
        kinds, std::back_inserter(wanted), [&](const CardFile& file) { return is_for(file, archive, head); });
    for (const CardFile& file : wanted) {
        SentFile sent;
        const Result possible = file.check ? file.check(card, sent) : Result();
        if (!possible.ok()) {
            ignore(tell_unsent(
                       file.title, possible, sent, wanted.size() == 1 ? "" : " " + MGetString(text_id::CFNW)),
                "nothing was begun");
            return;
        }
    }
    bool draft_is_agreed = false;
    for (const CardFile& file : wanted) {
        // Each file starts with a fresh SentFile; the agreement to the draft alone is handed on
        // from the file before.
        SentFile sent {.draft_is_agreed = draft_is_agreed};
        const Result written = file.write(card, sent);
        if (!tell_sent(file.title, written, sent))
            return;
        draft_is_agreed = sent.draft_is_agreed;
    }
}

}

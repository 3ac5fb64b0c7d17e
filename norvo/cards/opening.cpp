// Opening lists and cards from anywhere in the program.
#include "norvo/cards/opening.h"
#include "kt4/windows/member_calls.h"
#include "norvo/cards/card_window.h"
#include "norvo/cards/dialog.h"
#include "norvo/cards/keys.h"

namespace norvo {

// Brings forward what the archive already has open, the card before the list, and opens the list
// only when neither is there or when the card is on top without its list. In that last case the
// loop is passed over, since it would only bring the same card forward again.
bool open_and_stack_arch(const archinfo& archive)
{
    const ArchiveDef& definition = *archive.definition;
    // A delivery opens a card without its list: whoever asks for the archive while he has that card before
    // him wants the list.
    const auto* const card = MBMemberPtr(definition.card_member)->window;
    const bool wants_list = card && card == TopDocument() && !MBMemberPtr(definition.list_member)->window;
    for (const int member : {definition.card_member, definition.list_member}) {
        if (!wants_list && MBMemberPtr(member)->window) {
            MBExec(member, MBMessage::open);
            return true;
        }
    }
    // The right is asked for here only, so a window that is already open comes forward without it.
    if (!permitted_on_member(definition.list_member, right::any))
        return false;
    MBOpenWindow(definition.list_member, definition.list_window);
    return MBMemberPtr(definition.list_member)->window != nullptr;
}

bool question_waits()
{
    return platform::front_window() != TopDocument();
}

void open_form(const archinfo& archive)
{
    const int member = archive.definition->card_member;
    if (MBMemberPtr(member)->window)
        MBExec(member, MBMessage::open);
    else
        MBOpenWindow(member, archive.definition->card_window);
}

// A card that is already open can't be used here: it stands behind the window in front, so the
// person is told to close that one first and nothing opens.
bool open_form_in_front(const archinfo& archive)
{
    const int member = archive.definition->card_member;
    if (MBMemberPtr(member)->window) {
        GenericAlert("Una scheda di " + std::string(archive.definition->name)
                + " è già aperta dietro questa finestra. Chiudi prima questa.",
            1, id("fmbt"));
        return false;
    }
    open_dialog(member, archive.definition->card_window);
    return MBMemberPtr(member)->window != nullptr;
}

bool open_list_and_form(const archinfo& archive)
{
    if (question_waits())
        return open_form_in_front(archive);
    if (!open_and_stack_arch(archive))
        return false;
    open_form(archive);
    return MBMemberPtr(archive.definition->card_member)->window != nullptr;
}

bool open_form_from_recspec(const archinfo& archive, int key, RecordSpec spec)
{
    // Asked before anything opens, so that a refusal leaves no list window behind.
    if (!permitted_on_member(archive.definition->card_member, right::open))
        return false;
    if (!open_list_and_form(archive))
        return false;
    // Taken from shared_list and not from a list window, because open_list_and_form may have
    // opened the card alone.
    const auto list = shared_list(archive);
    list->view.select_all();
    list->view.sort_by(key);
    MBExec(archive.definition->card_member, MBMessage::show_record, spec.id);
    return true;
}

// Turns the value into the bytes of the key as stored and leaves the search to the overload below.
// An unknown code ends here, before the archive is dereferenced.
bool open_form_from_key(Code code, int key, std::string_view value)
{
    const archinfo* archive = getnamedarchinfo(code);
    return archive && open_form_from_key(code, key, key_bytes(key_value(*archive, key, value)));
}

bool open_form_from_key(Code code, int key, ConstBytes value)
{
    const archinfo* archive = getnamedarchinfo(code);
    RecordSpec spec;
    // The order matters: spec is passed on only after ZRTKey2RecSpec has succeeded.
    return archive && ZRTKey2RecSpec(code, key, value, &spec) && open_form_from_recspec(*archive, key, spec);
}

}

#include "norvo/cards/notes.h"

#include "norvo/cards/card_window.h"
#include "norvo/cards/dialog.h"
#include "norvo/session/field_text.h"

#include <algorithm>

namespace norvo {

static constexpr int notes_member = 191;
static constexpr int notes_window = 1099;
static constexpr Code text_object = id("DATA");  // a form whose fields are the lines
static constexpr Code buttons_object = id("buts");

namespace {

struct Notes {
    const archinfo* archive = nullptr;
    std::string before;
};

Notes notes;  // one window for all cards

}

void edit_notes(CardWindow& card)
{
    notes = {&card.card.archive, card.card.notes()};
    open_dialog(notes_member, notes_window);
}

// ---- Text and lines

static std::span<std::byte> line_room(const Kt2Image& image, const Kt2DataItem& line)
{
    return image.data.subspan(line.offset, line.length);
}

// Breaks between words where a line is full.
static std::string_view take_line(std::string_view& text, std::size_t room)
{
    const std::size_t end = std::min(text.find('\n'), text.size());
    std::size_t length = std::min(end, room);
    if (end > room)
        if (const std::size_t blank = text.substr(0, room + 1).rfind(' '); blank != text.npos && blank > 0)
            length = blank;
    const std::string_view line = text.substr(0, length);
    text.remove_prefix(length);
    if (!text.empty() && (text[0] == '\n' || text[0] == ' '))
        text.remove_prefix(1);
    return line;
}

static void show_text(FMDesc& form, std::string_view text)
{
    const Kt2Image image = FMKt2Image(form);
    for (const Kt2DataItem& item : image.items) {
        const auto room = line_room(image, item);
        store_text(room, take_line(text, room.size()));
    }
    FMPrepareDisplay(form);
}

static std::string typed_text(FMDesc& form)
{
    const Kt2Image image = FMKt2Image(form);
    std::string text;
    for (const Kt2DataItem& item : image.items)
        text.append(stored_text(line_room(image, item))) += '\n';
    text.erase(text.find_last_not_of('\n') + 1);
    return text;
}

// ---- The window

static bool keep_notes(Window* window, WMRecord* record, FMDesc& form)
{
    CardWindow* card = open_card_window(*notes.archive);
    if (!card || WMGetWindow(window, record) > 0)
        return false;
    const std::string text = to_utf8(typed_text(form));
    if (text == notes.before)
        return true;
    // Notes are part of the card and change under its lock.
    if (card->card.state() == CardState::viewing)
        card->edit();
    if (card->card.state() == CardState::viewing)
        return false;
    card->card.set_notes(text);
    return true;
}

static void pressed(int button, Window* window, WMRecord* record, FMDesc& form)
{
    if (button == 1 && !keep_notes(window, record, form))
        return;
    FMClearModified(form);
    set_close_request(record, button);
}

std::int32_t NoteWProc(
    Window* window, WMRecord* record, Code object, WMMessage message, std::intptr_t, std::intptr_t data)
{
    const FormHandle form = object_form(record, text_object);
    if (!form || !notes.archive)
        return 0;
    switch (message) {
    case WMMessage::set:
        if (object == 0) {
            window->set_title("Note - " + std::string(notes.archive->definition->name));
            show_text(*form, from_utf8(notes.before));
        }
        return 0;
    case WMMessage::idle: {
        constexpr std::uint32_t keep = 1, cancel = 2;
        WMSendMsg(
            window, record, buttons_object, WMMessage::hilite, 0, FMModified(*form) ? keep | cancel : cancel);
        return 0;
    }
    case WMMessage::may_close:
        return FMModified(*form) && !confirmed(id("ULMO"), *notes.archive);
    case WMMessage::action:
        if (object == buttons_object)
            pressed(static_cast<int>(data), window, record, *form);
        return 1;
    default:
        return 0;
    }
}

}

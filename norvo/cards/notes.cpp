#include "norvo/cards/notes.h"

#include "kt4/base/text.h"
#include "norvo/cards/card_window.h"
#include "norvo/cards/dialog.h"
#include "norvo/session/field_text.h"

namespace norvo {

static constexpr int notes_window = 1099;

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

namespace {

// Each row of the form is a line.
class Notes final : public FormDialog {
public:
    explicit Notes(CardWindow& card)
        : card(card)
    {
    }

private:
    void load() override;
    bool store() override;
    std::span<std::byte> line(std::size_t number) const
    {
        const std::size_t length = values.items[0].length;
        return values.data.subspan(number * length, length);
    }
    std::size_t lines() const { return values.data.size() / values.items[0].length; }
    std::string typed_text() const;

    CardWindow& card;
    std::string shown;  // as the lines hold it
    std::string rest;   // behind the last line
};

}

void Notes::load()
{
    const std::string text = from_utf8(card.card.notes());
    std::string_view left = text;
    for (std::size_t i = 0; i < lines(); ++i)
        store_text(line(i), take_line(left, line(i).size()));
    rest = left;
    shown = typed_text();
}

std::string Notes::typed_text() const
{
    std::string text;
    for (std::size_t i = 0; i < lines(); ++i)
        text.append(stored_text(line(i))) += '\n';
    text += rest;
    text.erase(text.find_last_not_of('\n') + 1);
    return text;
}

// Notes are part of the card and change under its lock.
bool Notes::store()
{
    const std::string text = typed_text();
    if (text == shown)
        return true;
    if (card.card.state() == CardState::viewing)
        card.edit();
    if (card.card.state() == CardState::viewing)
        return false;
    card.card.set_notes(to_utf8(text));
    return true;
}

void edit_notes(CardWindow& card)
{
    Notes(card).run(notes_window, "Note - " + std::string(card.card.archive.definition->name));
}

}

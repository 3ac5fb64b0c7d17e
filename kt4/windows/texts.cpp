// Frames, texts and progress bars: what a window says without being asked.
#include "kt4/base/text.h"
#include "kt4/forms/look.h"
#include "kt4/platform/port.h"
#include "kt4/windows/progress.h"
#include "kt4/windows/record.h"
#include "kt4/windows/text_room.h"

#include <algorithm>

namespace windows {

namespace {

// Draws a frame, a text and a progress bar, and takes the messages that change them. Each is built
// by its make function from the descriptor's data; Frame and Text go on reading those data by
// reference, so the data must outlive them. A frame with an id also passes mouse and drawing on to
// the window's procedure. Text shows a copy of its own and writes each change into the window's
// data too, if it has room there.
class Frame final : public Object {
public:
    Frame(WMRecord& record, const forms::WindowObject& definition, const forms::FrameData& data)
        : Object(record, definition)
        , data(data)
    {
    }

    WMResult receive(const Message& message) override
    {
        const bool of_mouse = message.kind == WMMessage::click || message.kind == WMMessage::wheel;
        // Without an id the procedure isn't asked and the message stays unused; with one, its
        // answer decides.
        return id && of_mouse && tell(message.kind, 0, message.data) ? used : unused;
    }

    void hover(const platform::Event& event) override
    {
        if (id)
            tell(WMMessage::idle, 0, reinterpret_cast<std::intptr_t>(&event));
    }

    void paint(platform::Painter& painter) override
    {
        if (data.filled)
            forms::paint_foot_ground(painter, place);
        if (!data.title.empty())
            paint_title(painter);
        if (id)
            let_procedure_draw(painter);
    }

private:
    void paint_title(platform::Painter& painter) const
    {
        Rect line = place;
        // The title may not pass the frame's foot: from top 100 with bottom 120, a title 30 high
        // ends at 120, not 130.
        line.bottom = std::min(
            place.bottom, place.top + forms::text_height(data.title, forms::TextRole::title, place.width()));
        forms::paint_group_title(painter, line, data.title);
    }

    // Pages and diagrams are the program's own.
    void let_procedure_draw(platform::Painter& painter) const
    {
        // The port has the size of the whole content, so the procedure draws in the window's
        // coordinates; the clip keeps it within the frame. The port must live until tell returns.
        const Rect window = whole_content(record);
        const platform::PaintedPort port(painter, {window.width(), window.height()});
        WPU_SetClipRect(place);
        tell(WMMessage::update, 0, reinterpret_cast<std::intptr_t>(&place));
    }

    const forms::FrameData& data;
};

// The text is UTF-8 here; in the window's data it stands in the program's characters, closed by a zero.
class Text final : public Object {
public:
    Text(WMRecord& record, const forms::WindowObject& definition, const forms::TextData& data)
        : Object(record, definition)
        , data(data)
        , text(data.text)
    {
    }

    WMResult receive(const Message& message) override
    {
        const auto* given = reinterpret_cast<const char*>(message.data);
        // For `set` the data are the text's address, null for no text, or -1 when the text is to
        // be taken from the window's data as they are.
        constexpr std::intptr_t as_it_stands = -1;
        switch (message.kind) {
        case WMMessage::open:
            // A stored text replaces the descriptor's; an empty one leaves the descriptor's
            // standing.
            if (!room().empty() && room().front() != std::byte {0})
                read();
            return unused;
        case WMMessage::set:
            if (message.data == as_it_stands)
                read();
            else
                change(given ? given : "", message.flagged);
            return unused;
        case WMMessage::extra_set:
            // The length is in the parameter, so no closing zero is needed; below 0 it counts as
            // 0.
            change(given ? std::string_view(
                       given, static_cast<std::size_t>(std::max<std::intptr_t>(0, message.parameter)))
                         : std::string_view(),
                message.flagged);
            return unused;
        default:
            return unused;
        }
    }

    void paint(platform::Painter& painter) override
    {
        static constexpr platform::Align alignments[]
            = {platform::Align::left, platform::Align::centre, platform::Align::right};
        if (!text.empty())
            forms::paint_text(
                painter, free_place(), text, data.role, alignments[std::clamp(data.justification, 0, 2)]);
    }

    bool fits(std::string_view line) const { return forms::text_width(line, data.role) <= place.width(); }

    void change(std::string_view changed, bool append)
    {
        // The new string is complete before the old one is replaced and the room cleared, so the
        // given text may lie in either.
        text = append ? text + std::string(changed) : std::string(changed);
        if (!room().empty()) {
            // Cut after the conversion, because the room holds the program's characters. One byte
            // stays for the zero: a room of 32 takes 31. The text on the screen keeps its full
            // length.
            const std::string stored = from_utf8(text).substr(0, room().size() - 1);
            // Clearing the whole room closes the text and wipes the rest of a longer one before
            // it.
            std::ranges::fill(room(), std::byte {0});
            std::ranges::copy(std::as_bytes(std::span(stored)), room().begin());
        }
        redraw();
    }

private:
    // Up to the buttons in its line, some of which are hidden at times
    Rect free_place() const
    {
        Rect free = place;
        // With buttons that begin at 220, a text from 10 to 300 ends one gap before 220; of
        // several such groups the leftmost counts.
        for (const auto& other : record.objects)
            if (!other->has(forms::object_flag::hidden) && other->type == forms::ObjectType::buttons
                && other->place.left > place.left && other->place.touches(place))
                free.right = std::min(free.right, other->place.left - forms::measure::gap);
        return free;
    }

    std::span<std::byte> room()
    {
        const std::span all(record.user_data);
        const auto from = static_cast<std::size_t>(data.user_data);
        // An empty room means that the text lives in this object alone. Otherwise it stops at the
        // end of the data: from 90 with length 32, 100 bytes leave 10.
        if (data.user_data < 0 || data.user_length <= 0 || from >= all.size())
            return {};
        return all.subspan(from, std::min(static_cast<std::size_t>(data.user_length), all.size() - from));
    }

    void read()
    {
        if (room().empty())
            return;
        const std::string_view stored(reinterpret_cast<const char*>(room().data()), room().size());
        // Without a zero, find answers npos and the whole room is taken, but nothing beyond it.
        text = to_utf8(stored.substr(0, stored.find('\0')));
        redraw();
    }

    const forms::TextData& data;
    std::string text;
};

// Drawn at once: whoever reports progress is busy.
class Progress final : public Object {
public:
    Progress(WMRecord& record, const forms::WindowObject& definition, const forms::ProgressData& data)
        : Object(record, definition)
    {
        PISetMax(bar, data.maximum);
    }

    WMResult receive(const Message& message) override
    {
        const int data = static_cast<int>(message.data);
        const int start = static_cast<int>(message.parameter);
        switch (message.kind) {
        // Plain `set` acts here as `maximum` and `extra_set` as `minimum`; progress itself comes
        // with `select` or `value`.
        case WMMessage::select:
        case WMMessage::value:
            show(PIAdjust(bar, data));
            return unused;
        case WMMessage::set:
        case WMMessage::maximum:
            show(PISetMax(bar, data));
            return unused;
        case WMMessage::extra_set:
        case WMMessage::minimum:
            show(PISetMin(bar, data));
            return unused;
        case WMMessage::preset:
            show(PIReset(bar, start, start, data));
            return unused;
        default:
            return unused;
        }
    }

    void paint(platform::Painter& painter) override { PIDisplay(painter, place, bar); }

private:
    void show(bool changed)
    {
        if (!changed)
            return;
        // Painting and flushing follow at once, as the main loop may not turn before the work is
        // done. A report that changes nothing has already returned above.
        redraw();
        paint_now(record);
        record.window->flush();
    }

    ProgressIndicator bar;
};

}

std::unique_ptr<Object> make_frame(
    WMRecord& record, const forms::WindowObject& definition, const forms::FrameData& data)
{
    return std::make_unique<Frame>(record, definition, data);
}

std::unique_ptr<Object> make_text(
    WMRecord& record, const forms::WindowObject& definition, const forms::TextData& data)
{
    return std::make_unique<Text>(record, definition, data);
}

std::unique_ptr<Object> make_progress(
    WMRecord& record, const forms::WindowObject& definition, const forms::ProgressData& data)
{
    return std::make_unique<Progress>(record, definition, data);
}

}

void WMSetText(WMRecord* record, Code object, std::string_view text)
{
    // Replaces the text as an unflagged `set` does, so the window's data follow; if no such text
    // is found, nothing happens.
    if (auto* found = windows::find_object<windows::Text>(record, object))
        found->change(text, false);
}

bool WMTextFits(WMRecord* record, Code object, std::string_view text)
{
    const auto* found = windows::find_object<windows::Text>(record, object);
    return found && found->fits(text);
}

// Scroll panes: the objects inside lie on a plane that may be larger than the window.
#include "kt4/windows/record.h"

#include <algorithm>

namespace windows {

namespace {

// Turns messages into movements of its SCSubPane, which holds the position. Whenever that changes,
// follow_pane must run, since the sons' places in the window are worked out from the plane.
class Pane final : public Object {
public:
    Pane(WMRecord& record, const forms::WindowObject& definition, const forms::PaneData& data)
        : Object(record, definition)
        , scrolled(data.flags)
    {
        scrolled.set_extent(data.extent);
    }

    WMResult receive(const Message& message) override;
    void paint(platform::Painter& painter) override { scrolled.paint(painter); }
    SCSubPane* pane() override { return &scrolled; }

private:
    WMResult moved(bool moved);
    bool scroll_to(std::intptr_t relative, std::intptr_t to);

    SCSubPane scrolled;
};

// Answers used only for a real movement, so a key or wheel turn at the end of the plane is
// reported as unused.
WMResult Pane::moved(bool moved)
{
    if (moved)
        follow_pane(record, *this);
    return moved ? used : unused;
}

// Down in the high half, across in the low one; the bits 1 and 2 say which of them count from here.
bool Pane::scroll_to(std::intptr_t relative, std::intptr_t to)
{
    constexpr int stays = -32768;
    const auto position = [relative](int wanted, int now, int bit) {
        // In either half -32768 leaves that direction alone, whatever the bits say. WMScrollBy
        // sends bits 3: from (100, 200), 40 down and -10 across ask for (90, 240).
        return wanted == stays ? now : relative & bit ? now + wanted : wanted;
    };
    const Point now = scrolled.position();
    // The casts to 16 bits bring back the sign: -10 across travels as 0xFFF6.
    return scrolled.move_to({position(static_cast<std::int16_t>(to), now.x, 1),
        position(static_cast<std::int16_t>(to >> 16), now.y, 2)});
}

WMResult Pane::receive(const Message& message)
{
    switch (message.kind) {
    case WMMessage::click: {
        // The click's own answer says only whether it was taken, not whether the plane moved, so
        // the positions are compared.
        const Point before = scrolled.position();
        const bool taken = scrolled.click(message.event());
        moved(scrolled.position() != before);
        return taken ? used : unused;
    }
    case WMMessage::wheel:
        return moved(scrolled.turn_wheel(-message.event().value));
    case WMMessage::key:
    case WMMessage::auto_key:
        return message.event().modifiers ? unused : moved(scrolled.key(message.event()));
    case WMMessage::idle:
        moved(scrolled.idle());
        return unused;
    case WMMessage::plane_size:
        scrolled.set_extent(message.data_as<const Size>());
        // Needed even if the position stays, because sons may be laid out from the plane's far
        // edges.
        follow_pane(record, *this);
        return unused;
    case WMMessage::step_across:
    case WMMessage::step_down:
        scrolled.set_step(
            message.kind == WMMessage::step_down ? forms::Axis::vertical : forms::Axis::horizontal,
            static_cast<int>(message.parameter));
        return unused;
    case WMMessage::scroll_to:
        return moved(scroll_to(message.parameter, message.data));
    default:
        return unused;
    }
}

}

std::unique_ptr<Object> make_pane(
    WMRecord& record, const forms::WindowObject& definition, const forms::PaneData& data)
{
    return std::make_unique<Pane>(record, definition, data);
}

// The plane has moved or changed its size: what lies on it goes along.
void follow_pane(WMRecord& record, const Object& pane)
{
    // New places come first, so that the sons already have them when they hear of the resize. The
    // pane must belong to this record, as its index is what identifies its sons.
    lay_out(record);
    const auto father = std::ranges::find(record.objects, &pane, &std::unique_ptr<Object>::get);
    send_to_sons(record, static_cast<int>(father - record.objects.begin()), {WMMessage::resize});
    repaint(record, pane);
}

}

SCSubPane* WMGetSubPane(WMRecord* record, Code object)
{
    // A null record, an unknown object and an object that is no pane all give null.
    const int at = record ? windows::place_of(*record, object) : -1;
    return at < 0 ? nullptr : record->objects[static_cast<std::size_t>(at)]->pane();
}

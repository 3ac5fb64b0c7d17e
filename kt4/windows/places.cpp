// Where the objects of a window lie. On a desk too small for it, what stands above its foot draws together
// down to the least width of its forms, and scrolls.
#include "kt4/forms/layout.h"
#include "kt4/forms/look.h"
#include "kt4/windows/record.h"

#include <algorithm>
#include <optional>

using namespace windows;
namespace measure = forms::measure;

Rect windows::whole_content(const WMRecord& record)
{
    const Rect content = record.window->content();
    return {0, 0, content.height(), content.width()};
}

// That of the ground at the window's lower end.
static int foot_height(const WMRecord& record)
{
    for (const forms::WindowObject& object : record.descriptor.objects) {
        const auto* frame = std::get_if<forms::FrameData>(&object.data);
        if (frame && frame->filled && object.father < 0 && object.place.top < 0 && object.place.bottom == 0)
            return -object.place.top;
    }
    return 0;
}

static bool is_in_foot(const WMRecord& record, const Object& object)
{
    const bool spans_window = object.layout == forms::LayoutRect {};
    return spans_window || (object.layout.top < 0 && object.layout.top >= -foot_height(record));
}

bool windows::stays_in_view(const WMRecord& record, int object)
{
    const auto at = [&record](int i) -> Object& { return *record.objects[static_cast<std::size_t>(i)]; };
    while (at(object).father >= 0)
        object = at(object).father;
    return is_in_foot(record, at(object));
}

bool windows::body_scrolls(const WMRecord& record)
{
    return record.body.limit() != Point {};
}

bool windows::is_cramped(const WMRecord& record)
{
    const Rect content = whole_content(record);
    const Size least = record.descriptor.smallest;
    return content.width() < least.width || content.height() < least.height;
}

// ---- A body that is cramped

namespace {

class Body {
public:
    explicit Body(WMRecord& record)
        : record(record)
        , foot(foot_height(record))
    {
        for (const auto& object : record.objects)
            if (object->father < 0 && !is_in_foot(record, *object))
                objects.push_back(object.get());
    }

    void arrange()
    {
        const Rect content = whole_content(record);
        const Size least = record.descriptor.smallest;
        for (const int bar : {0, measure::scroll_bar}) {  // which takes room itself
            room_across = content.width() - bar;
            whole = {0, 0, least.height, std::max(room_across, std::min(least.width, width_in(room_across)))};
            across = whole.right;
            for (Object* object : objects)
                object->container = whole;
            if (whole.right < least.width)
                whole.bottom += break_row(true) + break_row(false);
            stretch(height_missing());
            const int room = content.height() - (across > content.width() ? measure::scroll_bar : 0);
            stretch(std::max(0, room - whole.bottom));
            if (whole.bottom <= room)
                break;
        }
        record.body.set_extent({across, whole.bottom - foot});
    }

private:
    static Rect place_of(const Object& object) { return AdjustRect(object.layout, object.container); }
    static bool is_shown(const Object& object) { return !object.has(forms::object_flag::hidden); }
    static bool is_text(const Object& object) { return object.type == forms::ObjectType::text; }
    static bool sticks_to_right(const Object& object)
    {
        return object.layout.left < 0 && object.layout.right < 0 && !is_text(object);
    }

    int width_in(int room) const
    {
        int least = 0;
        for (const Object* object : objects) {
            const forms::LayoutRect& layout = object->layout;
            if (!is_shown(*object) || layout.left < 0)
                continue;
            if (layout.right > 0)
                least = std::max(least, layout.right + measure::gap);
            else if (!is_text(*object))
                least = std::max(
                    least, layout.left + object->width_in(room - layout.left + layout.right) - layout.right);
        }
        return least;
    }

    // What takes the height that is left may take less, or need more.
    int height_missing() const
    {
        std::optional<int> missing;
        int fixed_end = 0;
        int room_end = whole.bottom - foot;
        for (const Object* object : objects) {
            const Rect place = place_of(*object);
            if (!is_shown(*object))
                continue;
            if (object->layout.top < 0)
                room_end = std::min(room_end, place.top);
            else if (object->layout.bottom > 0)
                fixed_end = std::max(fixed_end, place.bottom);
            else if (const int height = object->height_in(place.width()))
                missing = std::max(missing.value_or(-whole.bottom), height - place.height());
            else
                return 0;
        }
        return missing ? std::max(*missing, fixed_end - room_end) : 0;
    }

    void stretch(int more)
    {
        whole.bottom += more;
        for (Object* object : objects)
            object->container.bottom += more;
    }

    // What stands at the right, and has no room left beside what stands at the left, goes on below that.
    // Answers how much longer the body grows.
    int break_row(bool at_top)
    {
        constexpr int least_text = 160;
        constexpr int gap = 6;
        Rect row;
        int margin = whole.right;
        for (const Object* object : objects) {
            if (!is_shown(*object) || !sticks_to_right(*object) || (object->layout.top >= 0) != at_top)
                continue;
            row = row.empty() ? place_of(*object) : row.both(place_of(*object));
            margin = std::min(margin, -object->layout.right);
        }
        if (row.empty())
            return 0;
        const auto stands_beside = [&](const Object& object) {
            const Rect place = place_of(object);
            return is_shown(object) && !sticks_to_right(object) && place.top < row.bottom
                && place.bottom > row.top;
        };
        int reach = 0;
        int end = row.top;
        for (const Object* object : objects) {
            if (!stands_beside(*object))
                continue;
            const forms::LayoutRect& layout = object->layout;
            reach = std::max(reach,
                layout.right > 0       ? layout.right
                    : is_text(*object) ? layout.left + least_text
                                       : 0);
            end = std::max(end, place_of(*object).bottom);
        }
        if (reach + gap <= row.left)
            return 0;
        const int into_view = std::min(0, room_across - margin - row.right);
        const Point way {std::max(margin - row.left, into_view), end + gap - row.top};
        const int longer = row.height() + gap;
        across = std::max(across, row.right + way.x + margin);
        for (Object* object : objects) {
            const Rect place = place_of(*object);
            if (sticks_to_right(*object) && (object->layout.top >= 0) == at_top)
                object->container = object->container.moved(way.x, way.y);
            else if (place.top >= end)
                object->container = object->container.moved(0, longer);
            else if (is_text(*object) && object->layout.right < 0 && stands_beside(*object))
                object->container.right += -object->layout.right - margin;
        }
        return longer;
    }

    WMRecord& record;
    const int foot;
    std::vector<Object*> objects;
    Rect whole;
    int room_across = 0;
    int across = 0;  // what stands at the right may need more than the others
};

}

// ---- All of them

static Rect container_of(const WMRecord& record, const Object& object)
{
    if (object.father < 0) {
        const bool scrolls = body_scrolls(record) && !is_in_foot(record, object);
        const Point scrolled = scrolls ? record.body.position() : Point {};
        return object.container.moved(-scrolled.x, -scrolled.y);
    }
    Object& father = *record.objects[static_cast<std::size_t>(object.father)];
    return father.pane() ? father.pane()->plane() : father.place;
}

// It stays as low as the view, so that its chosen row is always seen.
static bool scrolls_itself(const Object& object)
{
    return object.type != forms::ObjectType::form && object.height_in(object.place.width());
}

void windows::arrange(WMRecord& record)
{
    const Rect content = whole_content(record);
    for (const auto& object : record.objects)
        object->container = content;
    record.body.set_frame({0, 0, content.height() - foot_height(record), content.width()});
    if (is_cramped(record))
        Body(record).arrange();
    else
        record.body.set_extent({});
    lay_out(record);
}

void windows::lay_out(WMRecord& record)
{
    for (const auto& object : record.objects) {
        object->place = AdjustRect(object->layout, container_of(record, *object));
        if (body_scrolls(record) && scrolls_itself(*object))
            object->place.bottom
                = std::min(object->place.bottom, object->place.top + record.body.view().height());
        if (SCSubPane* pane = object->pane())
            pane->set_frame(object->place);
    }
}

void windows::arrange_again(WMRecord& record)
{
    arrange(record);
    follow_body(record);
}

void windows::follow_body(WMRecord& record)
{
    lay_out(record);
    send_all(record, {WMMessage::resize});
    repaint(record, whole_content(record));
}

// What can be seen from the window's corner is seen from there, unless the mouse has chosen the view.
static bool show_in_body(WMRecord& record, const Rect& place)
{
    SCSubPane& body = record.body;
    const Rect plane = body.plane();
    const Point before = body.position();
    body.bring_to_view(place);
    if (record.pressed < 0 && !place.empty())
        body.move_to({place.right - plane.left <= body.view().width() ? 0 : body.position().x,
            place.bottom - plane.top <= body.view().height() ? 0 : body.position().y});
    return body.position() != before;
}

void windows::show_focus(WMRecord& record)
{
    if (record.focus < 0)
        return;
    const Object& focused = *record.objects[static_cast<std::size_t>(record.focus)];
    for (int i = focused.father; i >= 0; i = record.objects[static_cast<std::size_t>(i)]->father) {
        Object& father = *record.objects[static_cast<std::size_t>(i)];
        if (father.pane() && father.pane()->bring_to_view(focused.focused_part()))
            follow_pane(record, father);
    }
    if (!stays_in_view(record, record.focus) && show_in_body(record, focused.focused_part()))
        follow_body(record);
}

void windows::move_object(WMRecord& record, int at, const Rect& wanted)
{
    constexpr int keep = -32768;
    Object& object = *record.objects[static_cast<std::size_t>(at)];
    const auto merged = [](int value, int old) { return value == keep ? old : value; };
    const Rect place {merged(wanted.top, object.place.top), merged(wanted.left, object.place.left),
        merged(wanted.bottom, object.place.bottom), merged(wanted.right, object.place.right)};
    repaint(record, object);
    object.layout = CounterAdjustRect(object.layout, place, container_of(record, object));
    arrange(record);
    repaint(record, object);
}

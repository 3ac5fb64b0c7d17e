// Where the objects of a window lie. On a desk too small for it the air at its edges goes first, then what
// stands above its foot gives way (cramped.h), and what still has no room scrolls. The foot stays.
#include "kt4/forms/layout.h"
#include "kt4/forms/look.h"
#include "kt4/windows/cramped.h"
#include "kt4/windows/record.h"

#include <algorithm>

using namespace windows;
namespace measure = forms::measure;

Rect windows::whole_content(const WMRecord& record)
{
    // The same size moved to the origin, since objects are placed from the content's own corner.
    // Rect takes top, left, bottom, right.
    const Rect content = record.window->content();
    return {0, 0, content.height(), content.width()};
}

bool windows::body_scrolls(const WMRecord& record)
{
    return record.body.limit() != Point {};
}

bool windows::scrolls_with_body(const WMRecord& record, int object)
{
    const auto at = [&record](int i) -> Object& { return *record.objects[static_cast<std::size_t>(i)]; };
    // Only outermost objects carry in_body, so a son is judged by the outermost object around it.
    while (at(object).father >= 0)
        object = at(object).father;
    return at(object).in_body && body_scrolls(record);
}

// In which the sons of an object lie
static Rect plane_of(const WMRecord& record, int father)
{
    Object& object = *record.objects[static_cast<std::size_t>(father)];
    // A pane's sons lie on its plane, which moves as it scrolls; other sons lie in their father's
    // place itself.
    return object.pane() ? object.pane()->plane() : object.place;
}

bool windows::is_cramped(const WMRecord& record)
{
    const Rect content = whole_content(record);
    const Size least = record.descriptor.smallest;
    // One direction too small is enough.
    return content.width() < least.width || content.height() < least.height;
}

// ---- The foot

namespace {

struct Foot {
    int ground = 0;  // its height, at the window's lower end
    int height = 0;  // with the line of text right above
};

}

static Foot foot_of(const WMRecord& record)
{
    Foot foot;
    // The foot is a filled outermost frame that ends at the window's lower edge; a top of -40
    // makes it 40 high. This reads the definitions, so objects moved later don't change it.
    for (const forms::WindowObject& object : record.descriptor.objects) {
        const auto* frame = std::get_if<forms::FrameData>(&object.data);
        if (frame && frame->filled && object.father < 0 && object.place.top < 0 && object.place.bottom == 0)
            foot.ground = foot.height = -object.place.top;
    }
    for (const auto& object : record.objects) {
        const forms::LayoutRect& layout = object->layout;
        const bool is_line = object->type == forms::ObjectType::text && layout.left >= 0 && layout.right <= 0
            && layout.top < 0 && layout.bottom < 0;
        // With a ground of 40, a line from -60 to -44 belongs to the foot if the gap is at least
        // 4, and the height becomes 60. Without a ground no line counts.
        if (foot.ground && object->father < 0 && is_line && layout.bottom >= -foot.ground - measure::gap)
            foot.height = std::max(foot.height, -layout.top);
    }
    return foot;
}

static bool is_in_body(const Object& object, const Foot& foot)
{
    // A layout of zeros means the whole window and is never body. With a foot 60 high, a top of 10
    // or -80 is body, while -50 belongs to the foot.
    const bool spans_window = object.layout == forms::LayoutRect {};
    return !spans_window && (object.layout.top >= 0 || object.layout.top < -foot.height);
}

// ---- A window that is cramped

namespace {

// What the outermost objects leave free at the edges, less a little that remains
struct Air {
    int across = 0;  // at each side
    int above = 0;
    int over_buttons = 0;  // of the foot
    int under_buttons = 0;
};

}

// Finds the smallest margin on each side, since the object nearest to an edge limits how much can
// be cut there.
static Air air_of(const WMRecord& record, const Foot& foot)
{
    constexpr int kept_across = 8;
    constexpr int kept = 4;
    constexpr int any = 1000;
    Air air {any, any, any, any};
    for (const auto& object : record.objects) {
        const forms::LayoutRect& layout = object->layout;
        // The ground touches the edges by design; if it counted, its left margin of 0 would leave
        // no air at the sides.
        const bool is_ground = layout.left == 0 && layout.bottom == 0 && layout.top == -foot.ground;
        if (object->father >= 0 || is_ground)
            continue;
        // Such an object is placed from the right, so its left of 0 says nothing: a right of -20
        // gives 20 - 8 = 12.
        const bool ends_at_right = layout.left == 0 && layout.right < 0;  // as a dialog's buttons
        if (layout.left >= 0)
            air.across = std::min(air.across, (ends_at_right ? -layout.right : layout.left) - kept_across);
        if (layout.top >= 0) {
            air.above = std::min(air.above, layout.top - kept);
        } else if (layout.top >= -foot.ground) {
            // With a ground of 50, buttons from -40 to -12 leave 50 - 40 - 4 = 6 over them and 12
            // - 4 = 8 under them.
            air.over_buttons = std::min(air.over_buttons, foot.ground + layout.top - kept);
            air.under_buttons = std::min(air.under_buttons, -layout.bottom - kept);
        }
    }
    const Rect content = whole_content(record);
    const Size least = record.descriptor.smallest;
    // An untouched start value means that no object limits this side, and a negative one that the
    // margin is already smaller than what is kept. Both give 0.
    const auto given = [](int found, bool wanted) { return wanted && found != any ? std::max(0, found) : 0; };
    const bool low = content.height() < least.height;
    const int missing = least.width - content.width();
    // At the sides only what is missing goes, rounded up: 15 missing points take at most 8 from
    // each side. In height all the air goes as soon as the window is too low.
    return {given(std::min(air.across, (missing + 1) / 2), missing > 0), given(air.above, low),
        given(air.over_buttons, low), given(air.under_buttons, low)};
}

// ---- All of them

// It stays as low as the view, so that its chosen row is always seen.
static bool scrolls_itself(const Object& object)
{
    // Reads the object's present width, so its place must be set before this is asked.
    return object.type != forms::ObjectType::form && object.height_in(object.place.width());
}

void windows::arrange(WMRecord& record)
{
    const Rect content = whole_content(record);
    const Foot foot = foot_of(record);
    const Air air = is_cramped(record) ? air_of(record, foot) : Air {};
    const int foot_air = air.over_buttons + air.under_buttons;
    // Objects are laid out in a room larger by the air and then moved back, which cuts both
    // margins alike. With a content 300 wide and 12 of air, margins of 20 give 20 to 304 in a room
    // of 324, then 8 to 292.
    const Size room {content.width() + 2 * air.across, content.height() + air.above + foot_air};
    for (const auto& object : record.objects) {
        object->in_body = object->father < 0 && is_in_body(*object, foot);
        object->spot = AdjustRect(object->layout, {0, 0, room.height, room.width});
    }
    const Size whole = is_cramped(record) ? place_in_less(record, room, foot.height, air.across) : room;
    for (const auto& object : record.objects) {
        const bool on_ground = !object->in_body && object->layout.top > -foot.ground;
        // What stands on the ground moves up by the air over the buttons too; the ground itself
        // does not, so its lower part runs out of the window.
        const int up = air.above + (on_ground ? air.over_buttons : 0);
        object->spot
            = object->layout == forms::LayoutRect {} ? content : object->spot.moved(-air.across, -up);
    }
    record.body.set_frame({0, 0, content.height() - foot.height + foot_air, content.width()});
    // The air is taken off again, as the size still contains it. If nothing is cramped, this
    // equals the frame and the body has nothing to scroll.
    record.body.set_extent({whole.width - 2 * air.across, whole.height - foot.height - air.above});
    lay_out(record);
}

void windows::lay_out(WMRecord& record)
{
    const Point scrolled = record.body.position();
    // A son's place is worked out from its father's, so fathers must come before their sons in the
    // record.
    for (const auto& object : record.objects) {
        if (object->father >= 0)
            object->place = AdjustRect(object->layout, plane_of(record, object->father));
        else
            object->place = object->in_body ? object->spot.moved(-scrolled.x, -scrolled.y) : object->spot;
        // An object that scrolls its own rows is cut to the height of the body's view.
        if (body_scrolls(record) && scrolls_itself(*object))
            object->place.bottom
                = std::min(object->place.bottom, object->place.top + record.body.view().height());
        // Set at once, because the sons that follow ask for this pane's plane.
        if (SCSubPane* pane = object->pane())
            pane->set_frame(object->place);
    }
}

void windows::arrange_again(WMRecord& record)
{
    // The focus comes last: showing it needs the new places and may scroll the body once more.
    arrange(record);
    follow_body(record);
    if (body_scrolls(record))
        show_focus(record);
}

void windows::follow_body(WMRecord& record)
{
    lay_out(record);
    // Sent after the layout, so that each object finds its new place when it hears of it.
    send_all(record, {WMMessage::resize});
    repaint(record, whole_content(record));
}

// What can be seen from the window's corner is seen from there, and a table together with the totals under
// it; unless the mouse has chosen the view.
static bool show_in_body(WMRecord& record, const Object& focused)
{
    SCSubPane& body = record.body;
    const Rect part = focused.focused_part();
    const Rect plane = body.plane();
    const Rect view = body.view();
    const Point before = body.position();
    // This first step moves the view to the part; the rest may then choose a better position.
    // While the mouse is pressed that rest is skipped, so the view doesn't jump under it.
    body.bring_to_view(part);
    if (record.pressed >= 0 || part.empty())
        return body.position() != before;
    // With a view 400 high, a part that ends at 380 of the plane brings the view back to 0; one
    // that ends at 450 keeps the position just found.
    const auto from_corner = [](int end, int room, int position) { return end <= room ? 0 : position; };
    const int x = from_corner(part.right - plane.left, view.width(), body.position().x);
    const int y = from_corner(part.bottom - plane.top, view.height(), body.position().y);
    // Only a table that fits the view is shown from its top; otherwise the focused row could fall
    // outside.
    const bool shows_table = focused.has_rows() && focused.place.height() <= view.height();
    body.move_to({x, shows_table ? focused.place.top - plane.top : y});
    return body.position() != before;
}

void windows::show_focus(WMRecord& record)
{
    if (record.focus < 0)
        return;
    const Object& focused = *record.objects[static_cast<std::size_t>(record.focus)];
    // Goes from the innermost pane outwards. Each movement lays everything out again, so the next
    // pane, and the body at the end, see where the focused part lies now.
    for (int i = focused.father; i >= 0; i = record.objects[static_cast<std::size_t>(i)]->father) {
        Object& father = *record.objects[static_cast<std::size_t>(i)];
        if (father.pane() && father.pane()->bring_to_view(focused.focused_part()))
            follow_pane(record, father);
    }
    if (scrolls_with_body(record, record.focus) && show_in_body(record, focused))
        follow_body(record);
}

void windows::move_object(WMRecord& record, int at, const Rect& wanted)
{
    constexpr int keep = -32768;
    Object& object = *record.objects[static_cast<std::size_t>(at)];
    const Rect container = object.father >= 0 ? plane_of(record, object.father) : whole_content(record);
    const Rect laid_out = AdjustRect(object.layout, container);
    // The wanted edges are given as the object is seen now, which scrolling may have shifted from
    // its layout. With a top seen at 30 and laid out at 130, a wanted 50 becomes 50 - 30 + 130 =
    // 150. An edge of -32768 keeps its laid-out value.
    const auto merged
        = [](int value, int now, int laid_out) { return value == keep ? laid_out : value - now + laid_out; };
    const Rect& now = object.place;
    const Rect place {merged(wanted.top, now.top, laid_out.top), merged(wanted.left, now.left, laid_out.left),
        merged(wanted.bottom, now.bottom, laid_out.bottom), merged(wanted.right, now.right, laid_out.right)};
    // The old place is marked before the move and the new one after it, so that nothing of the
    // object is left behind.
    repaint(record, object);
    // The change must go into the layout, because arrange works out every place from it again.
    object.layout = CounterAdjustRect(object.layout, place, container);
    arrange(record);
    repaint(record, object);
}

/*
 * Lays out the body of a window again for less room than it was made for, reading each object's
 * `layout` and writing the result to its `spot`. Body first settles things across, then down,
 * because the height of a form or a text depends on the width it got. Its steps share and change
 * one `size`, so their order counts. A first try assumes no scroll bar; if the height doesn't
 * suffice, everything starts again with the bar's width taken off. drawn_together() stands apart
 * and squeezes one thing in proportion to its group.
 */
#include "kt4/windows/cramped.h"

#include "kt4/forms/layout.h"
#include "kt4/forms/look.h"

#include <algorithm>
#include <optional>

namespace windows {

namespace measure = forms::measure;

namespace {

constexpr int line_gap = 6;  // to what goes on below

bool is_above(const Object& object)  // and counts from the window's upper edge
{
    return object.layout.top >= 0;
}

bool is_text(const Object& object)
{
    return object.type == forms::ObjectType::text;
}

bool sticks_to_right(const Object& object)
{
    // Both edges are counted from the right, so such an object goes with that edge and keeps its
    // width.
    return object.layout.left < 0 && object.layout.right < 0 && !is_text(object);
}

// Things that stand one over the other, or side by side
struct Group {
    std::vector<Object*> objects;
    Rect place;

    void add(Object* object)
    {
        // The first object gives the place by itself; joined with a fresh Rect, the group could
        // reach out to the window's corner.
        place = objects.empty() ? object->spot : place.both(object->spot);
        objects.push_back(object);
    }
    // Moves the objects but not `place`, which goes on telling where the group stood before.
    void move(int across, int down) const
    {
        for (Object* object : objects)
            object->spot = object->spot.moved(across, down);
    }
};

// The objects stay the record's own; a Body holds plain pointers to them and lives for a single
// place_in_less() call.
class Body {
public:
    Body(const WMRecord& record, Size room, int foot, int air)
        : least(record.descriptor.smallest)
        , room(room)
        , foot(foot)
        , air(air)
    {
        for (const auto& object : record.objects) {
            if (!object->in_body)
                continue;
            objects.push_back(object.get());
            // The margin is the smallest distance from the left edge among the objects, but at
            // most wide_margin.
            if (object->layout.left >= 0)
                margin = std::min(margin, object->layout.left);
        }
    }

    Size arrange()
    {
        for (const int bar : {0, measure::scroll_bar}) {  // which takes room itself
            // Both rounds begin with fresh spots, so nothing of the first is left in the second.
            // The height starts as the smallest one the window was laid out for, and the steps
            // below change it along with the spots.
            size = {room.width - bar, least.height};
            for (Object* object : objects)
                object->spot = laid_out(*object, size);
            if (size.width < least.width) {
                place_tools();
                wrap_lower_line();
            }
            size.width = widen();
            lengthen();
            stretch(height_missing());
            // Content wider than the room needs a bar at the bottom as well, which takes height
            // away.
            const int down = room.height - (size.width > room.width ? measure::scroll_bar : 0);
            shorten(size.height - down);
            if (size.height <= down) {
                stretch(down - size.height);
                break;
            }
            // The content will scroll down, so the rows grow until they and the first line under
            // them fill the view. With 700 in height, 50 of wrapped lines and rows from 350 on,
            // they take 300; in a view of 400 they get 100 more.
            stretch(std::max(0, down - height_from_rows()));
        }
        return size;
    }

private:
    Rect laid_out(const Object& object, Size window) const
    {
        const Rect place = AdjustRect(object.layout, {0, 0, window.height, window.width});
        return {
            place.top, place.left, place.bottom, std::min(place.right, window.width - air - measure::ring)};
    }

    // The shown ones for which this holds, from left to right
    template <class Condition> std::vector<Object*> those(Condition holds) const
    {
        std::vector<Object*> found;
        for (Object* object : objects)
            if (!object->has(forms::object_flag::hidden) && holds(*object))
                found.push_back(object);
        // Objects with the same left edge keep the record's order.
        std::ranges::stable_sort(found, {}, [](const Object* object) { return object->spot.left; });
        return found;
    }

    // ---- Across

    // The buttons at the right of the heading draw together, and go below it when it needs its room.
    void place_tools()
    {
        constexpr int least_heading = 160;
        Group tools;
        // Starts at minus one gap, so that the sum has gaps between the tools but none after the
        // last.
        int wanted = -measure::gap;
        for (Object* tool : those([](const Object& o) { return is_above(o) && sticks_to_right(o); })) {
            tools.add(tool);
            wanted += tool->spot.width() + measure::gap;
        }
        if (tools.objects.empty())
            return;
        Group heading;
        for (Object* text : those([&](const Object& o) {
                 return is_text(o) && o.layout.left >= 0 && o.spot.top < tools.place.bottom
                     && o.spot.bottom > tools.place.top;
             }))
            heading.add(text);
        const int right = size.width - margin;
        const int left = std::max(margin, right - wanted);
        // With less than 160 left for the heading, the tools get a line of their own. Without a
        // heading beside them they stay where they are.
        const bool goes_below = !heading.objects.empty() && left < margin + least_heading;
        if (goes_below) {
            // What lies below makes way first, then the tools move into the space this opens.
            move_down(heading.place.bottom, tools.place.height() + line_gap);
            tools.move(0, heading.place.bottom + line_gap - tools.place.top);
        }
        for (Object* text : heading.objects)
            text->spot.right = goes_below ? right : left - measure::gap;
        int at = 0;
        for (Object* tool : tools.objects) {
            const int end = at + tool->spot.width();
            // Tools and gaps shrink alike: where 200 are wanted and 150 are there, a first tool of
            // 80 gets 60. With room enough, right - left equals `wanted` and the widths stay.
            tool->spot.left = left + at * (right - left) / wanted;
            tool->spot.right = left + end * (right - left) / wanted;
            at = end + measure::gap;
        }
    }

    // An object that begins above `from` stays, even if it reaches past it, so whoever grows or
    // shrinks one must set its bottom edge itself. A negative way pulls things up. Hidden objects
    // move too.
    void move_down(int from, int way)
    {
        size.height += way;
        for (Object* object : objects)
            if (object->spot.top >= from)
                object->spot = object->spot.moved(0, way);
    }

    // What stands under the rows goes on below where it has no room side by side. Totals keep their place at
    // the right of the first line.
    void wrap_lower_line()
    {
        constexpr int apart = 16;
        const std::vector<Group> groups = lower_groups();
        const int right = size.width - margin;
        int at = margin;
        int end = right;
        int height = 0;  // of the line
        further_lines = 0;
        for (const Group& group : groups) {
            const int width = group.place.width();
            // A group goes on the next line unless this one is still empty; one wider than the
            // whole line would otherwise leave an empty line above it. With margin 10 and right
            // edge 300, a total of 100 takes 200 to 300 and leaves an end of 184. A group of 80
            // then fills 10 to 90, and one of 90 would reach from 106 to 196, so it wraps.
            if (at + width > end && height) {
                further_lines += height + line_gap;
                at = margin;
                end = right;
                height = 0;
            }
            const bool is_total = sticks_to_right(*group.objects.front());
            const int left = is_total ? std::max(at, right - width) : at;
            group.move(left - group.place.left, further_lines);
            (is_total ? end : at) = is_total ? left - apart : left + width + apart;
            height = std::max(height, group.place.height());
        }
        size.height += further_lines;
    }

    // As a window with room for them has them side by side; totals first
    std::vector<Group> lower_groups() const
    {
        const auto lower = [](const Object& object) { return !is_above(object); };
        for (Object* object : those(lower)) {
            // In the narrow window these objects may overlap. Their places in the least regular
            // size still tell which of them stood side by side.
            const Rect place = laid_out(*object, least);
            object->spot.left = place.left;
            object->spot.right = place.right;
        }
        std::vector<Group> groups;
        // Asked for anew because the left edges, by which they are sorted, have just changed. An
        // object that begins before the group's right edge belongs to that group.
        for (Object* object : those(lower)) {
            if (groups.empty() || object->spot.left >= groups.back().place.right)
                groups.emplace_back();
            groups.back().add(object);
        }
        std::ranges::stable_partition(
            groups, [](const Group& group) { return sticks_to_right(*group.objects.front()); });
        return groups;
    }

    // Forms that can't do with the room go on beyond it. Answers how far all reach, with their margin.
    int widen() const
    {
        int reach = size.width;
        for (Object* object : those([](const Object& o) { return !is_text(o); })) {
            Rect& spot = object->spot;
            // Holds for objects whose right edge goes with the window. They get the width they ask
            // for, but not more than they have in the least regular size.
            if (object->layout.left >= 0 && object->layout.right <= 0)
                spot.right = std::max(spot.right,
                    std::min(laid_out(*object, least).right, spot.left + object->width_in(spot.width())));
            if (spot.right > size.width - air)
                reach = std::max(reach, spot.right + margin);
        }
        return reach;
    }

    // ---- Down

    // Forms that are narrower may need more lines.
    void lengthen()
    {
        for (Object* form : those([](const Object& o) {
                 return o.type == forms::ObjectType::form && is_above(o) && o.layout.bottom > 0;
             })) {
            const int end = form->spot.bottom;
            // What lies below moves from the old bottom edge by what is missing, then the form
            // grows into that space. A form with height to spare keeps it.
            const int more = form->height_in(form->spot.width()) - form->spot.height();
            if (more <= 0)
                continue;
            move_down(end, more);
            form->spot.bottom = end + more;
        }
    }

    // Lists and long texts that were laid out with a height of their own keep a few lines.
    void shorten(int missing)
    {
        for (Object* object : those([](const Object& o) {
                 return o.type != forms::ObjectType::form && is_above(o) && o.layout.bottom > 0
                     && o.height_in(o.spot.width());
             })) {
            // Each gives what it can spare until enough is found: with 50 missing and 30 to spare
            // in the first, the next is asked for 20. move_down() lowers size.height as well,
            // which is what arrange() compares afterwards.
            const int spare = object->spot.height() - object->height_in(object->spot.width());
            const int less = std::clamp(missing, 0, std::max(0, spare));
            move_down(object->spot.bottom, -less);
            object->spot.bottom -= less;
            missing -= less;
        }
    }

    // Objects that count from the lower edge move as a whole, those with a bottom edge of their
    // own stay, and the others grow between the two. A negative `more` draws the window together.
    void stretch(int more)
    {
        size.height += more;
        for (Object* object : objects) {
            object->spot.top += is_above(*object) ? 0 : more;
            object->spot.bottom += object->layout.bottom > 0 ? 0 : more;
        }
    }

    // What takes the height that is left may take less, or need more. Of pages that take turns, the shown one
    // counts.
    int height_missing() const
    {
        std::optional<int> missing;
        int fixed_end = 0;
        int room_end = size.height - foot;
        for (const Object* object : those([](const Object&) { return true; })) {
            if (!is_above(*object))
                room_end = std::min(room_end, object->spot.top);
            else if (object->layout.bottom > 0)
                fixed_end = std::max(fixed_end, object->spot.bottom);
            else if (const int height = object->height_in(object->spot.width()))
                missing = std::max(missing.value_or(-size.height), height - object->spot.height());
            else
                return 0;
        }
        // How far the objects of fixed height reach into what stands below; negative where space
        // is left. If something can stretch, the larger need decides. If nothing can, the window
        // may shrink until one gap is left, but doesn't grow.
        const int of_fixed = fixed_end - room_end;
        return missing ? std::max(*missing, of_fixed) : std::min(0, of_fixed + measure::gap);
    }

    // Of the rows with the first line under them, which are seen together
    int height_from_rows() const
    {
        const auto rows = those([](const Object& object) { return object.has_rows(); });
        return size.height - further_lines - (rows.empty() ? 0 : rows.front()->spot.top);
    }

    const Size least;
    const Size room;
    const int foot;
    const int air;
    std::vector<Object*> objects;
    int margin = measure::wide_margin;
    Size size;
    int further_lines = 0;  // height of those that were wrapped
};

}

// The record is const, yet its objects get new spots; the answer may be larger than the room, and
// then the window has to scroll.
Size place_in_less(const WMRecord& record, Size room, int foot, int air)
{
    return Body(record, room, foot, air).arrange();
}

Rect drawn_together(Rect thing, const Rect& group, const Rect& room)
{
    const int left = std::max(group.left, room.left);
    const int right = std::min(group.right, room.right);
    // Unchanged if the group fits across, or if nothing of it lies in the room. Past this line the
    // group's width is above 0, so the division below holds.
    if (left >= right || right - left >= group.width())
        return thing;
    // A group from 100 to 300 in a room that ends at 250 keeps 150 of its 200: an edge at 200 goes
    // to 175.
    const auto moved = [&](int x) { return left + (x - group.left) * (right - left) / group.width(); };
    thing.left = moved(thing.left);
    thing.right = moved(thing.right);
    return thing;
}

}

// Windows paint what changed: everything that touches the place, from the ground up.
#include "kt4/forms/look.h"
#include "kt4/windows/record.h"

using namespace windows;

// Requests collect in one rectangle that covers them all, so two small places far apart make
// everything between them be painted again. The first place is taken as it stands, not joined with
// the empty rectangle.
void windows::repaint(WMRecord& record, const Rect& place)
{
    if (!place.empty())
        record.unpainted = record.unpainted.empty() ? place : record.unpainted.both(place);
}

void windows::repaint(WMRecord& record, const Object& object)
{
    // The negative inset widens the place by the ring on each side, because the focus ring may lie
    // outside the object.
    if (!object.place.empty())
        repaint(record, object.place.inset(-forms::measure::ring, -forms::measure::ring));
}

static void paint_sons(WMRecord& record, int father, platform::Painter& painter, const Rect& clip)
{
    // Objects are painted in the order of the record, each followed by its sons. A closed or
    // hidden object is left before the recursion, so its sons vanish with it.
    for (std::size_t i = 0; i < record.objects.size(); ++i) {
        Object& object = *record.objects[i];
        const bool seen = object.open && !object.has(forms::object_flag::hidden);
        if (object.father != father || !seen)
            continue;
        const bool scrolls = father < 0 && scrolls_with_body(record, static_cast<int>(i));
        if (scrolls)
            painter.push_clip(record.body.view());
        if (object.place.touches(clip))
            object.paint(painter);
        const SCSubPane* pane = object.pane();
        if (pane)
            painter.push_clip(pane->view());
        // Sons are visited even if their father lies outside the clip. Under a pane the clip
        // shrinks to the pane's view.
        paint_sons(record, static_cast<int>(i), painter, pane ? clip.common(pane->view()) : clip);
        if (pane) {
            pane->paint_aim(painter);
            painter.pop_clip();
        }
        if (scrolls)
            painter.pop_clip();
    }
}

void windows::paint_now(WMRecord& record)
{
    // The place is emptied before drawing, so that a repaint asked for meanwhile is kept for the
    // next call.
    const Rect clip = std::exchange(record.unpainted, {});
    if (clip.empty() || record.closed)
        return;
    record.window->draw(clip, [&](platform::Painter& painter) {
        forms::paint_window_ground(painter, clip);
        paint_sons(record, -1, painter, clip.inset(-forms::measure::ring, -forms::measure::ring));
        record.body.paint(painter);
        if (const int owner = owner_of_open_list(record); owner >= 0)
            CMBUpdate(*record.objects[static_cast<std::size_t>(owner)]->open_list(), painter);
    });
}

void windows::paint_windows()
{
    const std::vector<RecordHandle> now = open_windows();  // a procedure that draws may open others
    for (const RecordHandle& record : now)
        paint_now(*record);
}

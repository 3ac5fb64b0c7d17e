// List boxes in windows: their source comes from the program, which hears of every choice.
#include "kt4/forms/layout.h"
#include "kt4/windows/record.h"

namespace windows {

namespace {

// Works with two 32-bit values that the record may hold for it: the count of rows at `user_data`
// and the chosen row 4 bytes further. A negative `user_data` means that nothing is stored.
class List final : public Object {
public:
    List(WMRecord& record, const forms::WindowObject& definition, const forms::ListData& data)
        : Object(record, definition)
        , data(data)
    {
    }

    WMResult receive(const Message& message) override;
    ~List() override { shut(); }
    int height_in(int) const override { return data.header_height + 4 * data.row_height; }
    void paint(platform::Painter& painter) override
    {
        if (list)
            LBPaint(*list, painter, shows_focus());
    }
    void set_source(ListSource changed);
    const ListHandle& handle() const { return list; }

private:
    Rect inside() const { return AdjustRect(data.place, place); }
    int stored(int which, int missing) const
    {
        // With `user_data` 20 the count is read at 20 and the chosen row at 24. Without a place in
        // the record the caller gets `missing` back.
        return data.user_data < 0 ? missing
                                  : read_value<std::int32_t>(record, data.user_data + 4 * which, missing);
    }
    void start();
    void shut();
    void set_rows(int count);
    void select(int row);
    void keep_row();
    WMResult answer_to(ListAnswer answer);

    const forms::ListData& data;
    ListSource source;
    ListHandle list;
};

void List::start()
{
    list = LBOpen(*record.window, inside(), data.row_height, data.header_height);
    LBSetRedraw(*list, [this](const Rect& changed) { repaint(record, changed); });
    // The source may still be empty here, `set_source` then hands it on later. It comes before the
    // rows, which are drawn from it, and the choice comes after them, since its row must exist.
    LBSetDisplayProc(*list, source);
    if (const int rows = stored(0, 0); rows > 0) {
        LBNewMax(*list, rows);
        LBSelect(*list, stored(1, 0));
    }
}

// The program may hold the list longer than its window lives.
void List::shut()
{
    // The redraw function holds `this`, so a list that lives on gets one that does nothing.
    if (const ListHandle closing = std::exchange(list, nullptr))
        LBSetRedraw(*closing, [](const Rect&) {});
}

void List::set_source(ListSource changed)
{
    source = std::move(changed);
    if (list)
        LBSetDisplayProc(*list, source);
}

void List::keep_row()
{
    if (data.user_data >= 0)
        write_value<std::int32_t>(record, data.user_data + 4, LBWhich(*list));
}

void List::set_rows(int count)
{
    LBNewMax(*list, count);
    if (data.user_data >= 0)
        write_value<std::int32_t>(record, data.user_data, count);
    // The list may have moved its choice with the new count, so the chosen row is stored anew.
    keep_row();
}

void List::select(int row)
{
    LBSelect(*list, row);
    // Stores what the list made of the request, which need not be `row`.
    keep_row();
}

WMResult List::answer_to(ListAnswer answer)
{
    if (answer == ListAnswer::unused)
        return unused;
    // Written before the program hears of the choice, so that it finds the new row in the record.
    keep_row();
    const int row = LBWhich(*list);
    const bool chosen = answer == ListAnswer::chosen;
    if (data.action == forms::Action::commands)
        WMXCmdHandle(record.window.get(), &record, data.commands, 0);
    else
        act(data.action, 0, row, chosen);
    return used;
}

WMResult List::receive(const Message& message)
{
    // There is no list before this message, so it is served ahead of the test for one.
    if (message.kind == WMMessage::open) {
        start();
        return unused;
    }
    const ListHandle kept = list;  // the program may close the window meanwhile
    if (!kept)
        return unused;
    const int value = static_cast<int>(message.data);
    switch (message.kind) {
    case WMMessage::close:
        shut();
        return unused;
    case WMMessage::click: {
        const bool pressed = message.event().kind == platform::EventKind::mouse_down;
        // When the field with the caret refuses to be left, the press ends here and the choice
        // stays as it was.
        if (pressed && has(forms::object_flag::takes_keys) && !has_focus() && !WM_Focus(nullptr, &record, id))
            return used;
        const WMResult answer = answer_to(LBClick(*kept, message.event()));
        // A press is used up even where the list had no use for it. Moves and releases count only
        // if the list took them.
        return pressed ? used : answer;
    }
    case WMMessage::key:
    case WMMessage::auto_key:
        return has_focus() ? answer_to(LBKey(*kept, message.event())) : unused;
    case WMMessage::wheel:
        // The wheel's value and the list's rows run in opposite directions.
        return LBScroll(*kept, -message.event().value) ? used : unused;
    case WMMessage::idle:
        LBIdle(*kept);
        return unused;
    case WMMessage::resize:
        LBSize(*kept, inside());
        return unused;
    case WMMessage::redraw:
        LBHaschanged(*kept);
        return unused;
    case WMMessage::accept:
        return takes_focus;
    case WMMessage::set:
        // Flagged, the count comes from the record and the message's value only stands in for a
        // missing one: with no stored place, 12 gives 12 rows.
        set_rows(message.flagged ? stored(0, value) : value);
        return unused;
    case WMMessage::select:
        select(message.flagged ? stored(1, value) : value);
        return unused;
    default:
        return unused;
    }
}

}

std::unique_ptr<Object> make_list(
    WMRecord& record, const forms::WindowObject& definition, const forms::ListData& data)
{
    return std::make_unique<List>(record, definition, data);
}

}

// An object that isn't a list is passed over silently.
void WMSetField(WMRecord* record, Code object, const ListSource& source)
{
    if (auto* list = windows::find_object<windows::List>(record, object))
        list->set_source(source);
}

// Null also before the list is opened and after it is shut.
ListHandle object_list(WMRecord* record, Code object)
{
    const auto* list = windows::find_object<windows::List>(record, object);
    return list ? list->handle() : nullptr;
}

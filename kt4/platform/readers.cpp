/*
 * Presents the Shown entries of a canvas to screen readers through Qt's accessibility interfaces.
 * The installed factory gives a Canvas a ShownWindow, which makes a ShownThing for an entry when a
 * reader asks for it. A thing holds only the canvas and an index and looks its entry up anew, so
 * its answers follow the current list. tell_readers_of_focus reports the focused entry by the same
 * index.
 */
#include "kt4/platform/readers.h"

#include "kt4/platform/window_frame.h"

#include <QAccessible>
#include <QAccessibleWidget>

#include <memory>

namespace platform {

namespace {

// Stands for a place in the list, not for a lasting object: when the list changes, the same thing
// describes whatever entry now has that index.
class ShownThing final : public QAccessibleInterface {
public:
    ShownThing(Canvas& canvas, int index)
        : canvas_(&canvas)
        , index_(index)
    {
    }

    bool isValid() const override { return thing(); }
    // There is no QObject behind an entry, so ShownWindow registers its things by id itself.
    QObject* object() const override { return nullptr; }
    QWindow* window() const override { return canvas_ ? canvas_->window()->windowHandle() : nullptr; }
    QAccessibleInterface* parent() const override { return QAccessible::queryAccessibleInterface(canvas_); }
    QAccessibleInterface* child(int) const override { return nullptr; }
    QAccessibleInterface* childAt(int, int) const override { return nullptr; }
    int childCount() const override { return 0; }
    int indexOfChild(const QAccessibleInterface*) const override { return -1; }

    QString text(QAccessible::Text kind) const override
    {
        const Shown* shown = thing();
        if (!shown)
            return {};
        // Without a label the value serves as the name: an entry with only the value "12" is named
        // "12" and has that value too.
        if (kind == QAccessible::Name)
            return QString::fromStdString(shown->label.empty() ? shown->value : shown->label);
        return kind == QAccessible::Value ? QString::fromStdString(shown->value) : QString();
    }
    void setText(QAccessible::Text, const QString&) override { }

    QRect rect() const override
    {
        const Shown* shown = thing();
        if (!shown)
            return {};
        const Rect& place = shown->place;
        return {canvas_->mapToGlobal(QPoint(place.left, place.top)), QSize(place.width(), place.height())};
    }

    QAccessible::Role role() const override
    {
        const Shown* shown = thing();
        if (!shown)
            return QAccessible::NoRole;
        switch (shown->kind) {
        case Shown::Kind::field:
            return QAccessible::EditableText;
        case Shown::Kind::button:
            return QAccessible::Button;
        case Shown::Kind::check:
            return QAccessible::CheckBox;
        case Shown::Kind::radio:
            return QAccessible::RadioButton;
        case Shown::Kind::list:
            return QAccessible::List;
        case Shown::Kind::row:
            return QAccessible::ListItem;
        case Shown::Kind::tab:
            return QAccessible::PageTab;
        case Shown::Kind::menu:
            return QAccessible::ComboBox;
        case Shown::Kind::text:
        case Shown::Kind::title:
            break;
        }
        return QAccessible::StaticText;
    }

    QAccessible::State state() const override
    {
        QAccessible::State state;
        const Shown* shown = thing();
        if (!shown)
            return state;
        state.focusable = shown->enabled && shown->kind != Shown::Kind::text;
        state.focused = shown->focused;
        state.disabled = !shown->enabled;
        state.readOnly = shown->locked;
        state.defaultButton = shown->is_default;
        // `pressed` has two meanings: checked for a check or radio, selected for the other kinds,
        // such as a row or tab.
        state.checkable = shown->kind == Shown::Kind::check || shown->kind == Shown::Kind::radio;
        state.checked = state.checkable && shown->pressed;
        state.selected = !state.checkable && shown->pressed;
        state.offscreen = shown->hidden;
        return state;
    }

private:
    // Null once the canvas is destroyed or the list has become too short. The pointer leads into
    // the canvas's list, so use it at once and don't keep it.
    const Shown* thing() const
    {
        if (!canvas_)
            return nullptr;
        const auto& list = canvas_->owner().shown();
        return index_ < static_cast<int>(list.size()) ? &list[static_cast<std::size_t>(index_)] : nullptr;
    }

    QPointer<Canvas> canvas_;
    int index_;
};

class ShownWindow final : public QAccessibleWidget {
public:
    explicit ShownWindow(Canvas* canvas)
        : QAccessibleWidget(canvas, QAccessible::Form, QString::fromStdString(canvas->owner().title()))
        , canvas_(*canvas)
    {
    }
    // Things have no QObject whose end would remove them, so they are deleted by id here.
    ~ShownWindow() override
    {
        for (const QAccessible::Id id : things_)
            QAccessible::deleteAccessibleInterface(id);
    }

    int childCount() const override { return static_cast<int>(canvas_.owner().shown().size()); }
    QAccessibleInterface* child(int index) const override
    {
        if (index < 0 || index >= childCount())
            return nullptr;
        // Made in order without gaps, so that place and index agree: with 2 made, asking for index
        // 4 makes 2, 3 and 4. They stay when the list shrinks and serve again when it grows.
        while (static_cast<int>(things_.size()) <= index)
            things_.push_back(QAccessible::registerAccessibleInterface(
                new ShownThing(canvas_, static_cast<int>(things_.size()))));
        return QAccessible::accessibleInterface(things_[static_cast<std::size_t>(index)]);
    }
    int indexOfChild(const QAccessibleInterface* wanted) const override
    {
        // Searches only things already made. One past the end of a shrunken list is not found, as
        // child() gives null for it.
        for (int index = 0; index < static_cast<int>(things_.size()); ++index)
            if (child(index) == wanted)
                return index;
        return -1;
    }
    QAccessibleInterface* focusChild() const override
    {
        const auto& list = canvas_.owner().shown();
        const auto focused = std::ranges::find_if(list, &Shown::focused);
        return focused == list.end() ? nullptr : child(static_cast<int>(focused - list.begin()));
    }

private:
    Canvas& canvas_;
    mutable std::vector<QAccessible::Id> things_;
};

}

static QAccessibleInterface* make_reader(const QString&, QObject* object)
{
    // Null leaves any other object to Qt's other factories.
    auto* canvas = dynamic_cast<Canvas*>(object);
    return canvas ? new ShownWindow(canvas) : nullptr;
}

void tell_readers_of_focus(Canvas& canvas)
{
    if (!QAccessible::isActive())
        return;
    const auto& list = canvas.owner().shown();
    const auto focused = std::ranges::find_if(list, &Shown::focused);
    if (focused == list.end())
        return;
    QAccessibleEvent event(&canvas, QAccessible::Focus);
    // This has to be the index that child() takes, since the reader finds the entry by it.
    event.setChild(static_cast<int>(focused - list.begin()));
    QAccessible::updateAccessibility(&event);
}

void install_readers()
{
    QAccessible::installFactory(make_reader);
}

}

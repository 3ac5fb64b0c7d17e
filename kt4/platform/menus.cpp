/*
 * Keeps the menus in two forms: as data in bar and as Qt menus made from it, many of them only
 * when first opened. The entries in lines join the two by command, and their action stays null
 * until the Qt side exists. A change of state or title is written to the data and, if there is an
 * action, to that too, so a menu filled later comes out right. A choice in the bar becomes an
 * event in the queue, while popup_menu() works on its own copy and returns the command.
 */
#include "kt4/platform/menus.h"

#include "kt4/platform/colours.h"
#include "kt4/platform/events.h"
#include "kt4/platform/main_window.h"
#include "kt4/platform/window_frame.h"

#include <QApplication>
#include <QKeyEvent>
#include <QMenu>
#include <QMenuBar>

#include <map>
#include <ranges>
#include <set>

namespace platform {

namespace {
// The pointer leads into the vectors of bar, so these must not grow or shrink while lines has
// entries.
struct Line {
    MenuItem* item;             // in the bar
    QAction* action = nullptr;  // made when its menu is filled
};
}

static std::vector<MenuItem> bar;
// One command may stand in several menus, and all items without a command share the 0.
static std::multimap<int, Line> lines;  // by their commands

QString menu_style()
{
    const auto name = [](Colour colour) { return QColor::fromRgba(colour).name(); };
    return QStringLiteral("QMenuBar { background: %1; border: none; padding: 0 12px; }"
                          "QMenuBar::item { background: transparent; color: %2; padding: 7px 10px 8px; }"
                          "QMenuBar::item:selected, QMenuBar::item:pressed { background: %3; }"
                          "QMenu { background: %1; border: 1px solid %4; padding: 5px 0; }"
                          "QMenu::item { color: %2; padding: 5px 26px 5px 30px; min-width: 170px; }"
                          "QMenu::item:selected { background: %3; }"
                          "QMenu::item:disabled { color: %5; background: transparent; }"
                          "QMenu::separator { height: 1px; background: %6; margin: 5px 0; }"
                          "QMenu::indicator { width: 14px; height: 14px; left: 9px; }"
                          "QMenu::right-arrow { width: 9px; height: 9px; right: 9px; }")
        .arg(name(colours.window), name(colours.text), name(colours.accent_soft), name(colours.border),
            name(colours.border), name(colours.line));
}

// Two items with one shortcut would make the toolkit call neither: the second only shows it.
static void set_shortcut(QAction& action, const std::string& shortcut, std::set<std::string>& taken)
{
    // The set holds the shortcuts given out so far. For a repeated one the text goes behind a tab,
    // which Qt shows in the column of the shortcuts.
    if (shortcut.empty())
        return;
    if (taken.insert(shortcut).second)
        action.setShortcut(QKeySequence::fromString(QString::fromStdString(shortcut)));
    else
        action.setText(action.text() + '\t' + QString::fromStdString(shortcut));
}

static bool has_shortcut(const MenuItem& item)
{
    return !item.shortcut.empty() || std::ranges::any_of(item.items, has_shortcut);
}

// Finds the entry by the item's address, since several may share the command. The items of a
// pop-up menu are copies that aren't registered, so for them nothing changes.
static void set_action(MenuItem& item, QAction* action)
{
    const auto [first, last] = lines.equal_range(item.command);
    for (Line& line : std::ranges::subrange(first, last) | std::views::values)
        if (line.item == &item)
            line.action = action;
}

// Declared ahead because fill() and fill_in_time() call each other for menus within menus.
template <typename Chosen>
static void fill(QMenu& menu, std::vector<MenuItem>& items, std::set<std::string>& taken, Chosen chosen);

// Most menus are filled when they are first opened: all of them take a tenth of the start. A shortcut must
// work before.
template <typename Chosen>
static void fill_in_time(QMenu& menu, MenuItem& item, std::set<std::string>& taken, Chosen chosen)
{
    // The menu's own line exists at once, even if its contents come later, so enable_menu() and
    // set_menu_title() reach it.
    menu.menuAction()->setEnabled(item.enabled);
    set_action(item, menu.menuAction());
    if (has_shortcut(item))
        return fill(menu, item.items, taken, chosen);
    // The lambda keeps references to the menu and to the item, so the item must stay where it is
    // as long as the menu lives. The single shot keeps a second opening from adding the lines
    // again.
    QObject::connect(
        &menu, &QMenu::aboutToShow, &menu,
        [&menu, &item, chosen] {
            std::set<std::string> none;
            fill(menu, item.items, none, chosen);
        },
        Qt::SingleShotConnection);
}

template <typename Chosen>
static void fill(QMenu& menu, std::vector<MenuItem>& items, std::set<std::string>& taken, Chosen chosen)
{
    for (MenuItem& item : items) {
        // An item without a title is a separator and gets no action.
        if (item.title.empty()) {
            menu.addSeparator();
            continue;
        }
        const QString title = QString::fromStdString(item.title);
        if (!item.items.empty()) {
            fill_in_time(*menu.addMenu(title), item, taken, chosen);
            continue;
        }
        QAction* action = menu.addAction(title);
        action->setEnabled(item.enabled);
        action->setCheckable(item.checked);
        action->setChecked(item.checked);
        set_shortcut(*action, item.shortcut, taken);
        QObject::connect(action, &QAction::triggered, action, [=, command = item.command] {
            // Qt has already switched the tick at the click. An item is checkable just while it is
            // ticked, so this puts the tick back.
            action->setChecked(action->isCheckable());  // only the program takes a tick away
            chosen(command);
        });
        set_action(item, action);
    }
}

// Submenus are registered with all their items, and before anything is filled, because
// set_action() only finds what is here.
static void register_lines(MenuItem& item)
{
    lines.emplace(item.command, Line {&item});
    std::ranges::for_each(item.items, register_lines);
}

static void enqueue_command(int command)
{
    enqueue({.kind = EventKind::menu, .value = command});
}

// When a menu closes without a choice the toolkit leaves the keyboard with the menu bar, and the next keys
// that the user types would be lost there. Escape gives it back to the window.
static void leave_menu_bar()
{
    const bool has_keyboard = menu_bar() && (menu_bar()->activeAction() || menu_bar()->hasFocus());
    // An open popup means that the user went on to another menu, which an Escape would close.
    if (!has_keyboard || QApplication::activePopupWidget())
        return;
    QKeyEvent escape(QEvent::KeyPress, Qt::Key_Escape, Qt::NoModifier);
    QCoreApplication::sendEvent(menu_bar(), &escape);
}

void build_menus(const std::vector<MenuItem>& items)
{
    menu_bar()->hide();  // else it is laid out anew with each menu
    // The old entries must go before bar is overwritten, since they point into it.
    forget_menus();
    bar = items;
    std::set<std::string> taken;
    for (MenuItem& item : bar) {
        register_lines(item);
        QMenu* menu = menu_bar()->addMenu(QString::fromStdString(item.title));
        fill_in_time(*menu, item, taken, enqueue_command);
        // Queued because the signal comes before the menu is hidden; the check must see the state
        // afterwards.
        QObject::connect(menu, &QMenu::aboutToHide, menu, leave_menu_bar, Qt::QueuedConnection);
    }
    menu_bar()->show();
}

void let_menus_rest(bool rest)
{
    menu_bar()->setEnabled(!rest);
}

void forget_menus()
{
    lines.clear();
    bar.clear();
    if (!menu_bar())
        return;
    // clear() only takes the menus off the bar. They are its children and would pile up with each
    // build, so they are deleted here; submenus go with their parents.
    const auto old = menu_bar()->findChildren<QMenu*>(QString(), Qt::FindDirectChildrenOnly);
    menu_bar()->clear();
    qDeleteAll(old);
}

// Those without a command are the menus and lines that have no number.
static auto lines_of(int command)
{
    // Command 0 gives an empty range, so a change for 0 touches nothing.
    const auto [first, last] = command ? lines.equal_range(command) : std::pair(lines.end(), lines.end());
    return std::ranges::subrange(first, last) | std::views::values;
}

void enable_menu(int command, bool enabled)
{
    for (const Line& line : lines_of(command)) {
        line.item->enabled = enabled;
        if (line.action)
            line.action->setEnabled(enabled);
    }
}

void set_menu_title(int command, std::string_view title)
{
    for (const Line& line : lines_of(command)) {
        line.item->title = title;
        if (!line.action)
            continue;
        // Keeps a shortcut that set_shortcut() wrote into the text: "Save\tCtrl+S" yields
        // "\tCtrl+S", and a text without a tab yields nothing.
        const QString shortcut = line.action->text().section('\t', 1, -1, QString::SectionIncludeLeadingSep);
        line.action->setText(QString::fromUtf8(title.data(), static_cast<int>(title.size())) + shortcut);
    }
}

void check_menu(int command, bool checked)
{
    for (const Line& line : lines_of(command)) {
        line.item->checked = checked;
        if (!line.action)
            continue;
        // As in fill(), an item is checkable only while it has its tick.
        line.action->setCheckable(checked);
        line.action->setChecked(checked);
    }
}

// Tells whether the letter, given as a capital, belongs to a menu in which no titled line is
// enabled. In "&File" the letter after the sign is F; a title without the sign gives an empty text
// and matches nothing.
bool opens_grey_menu(char32_t letter)
{
    return std::ranges::any_of(bar, [letter](const MenuItem& menu) {
        const QString title = QString::fromStdString(menu.title);
        const QString access = title.mid(title.indexOf(u'&') + 1, title.contains(u'&'));
        return access.toUpper().toUcs4() == QList<uint> {letter}
        && std::ranges::none_of(
            menu.items, [](const MenuItem& line) { return line.enabled && !line.title.empty(); });
    });
}

const std::vector<MenuItem>& menus()
{
    return bar;
}

// Shows the items at a point of the window's content and returns only when the menu is closed:
// with the chosen command, or 0 if none was chosen.
int popup_menu(Window& window, Point at, const std::vector<MenuItem>& items)
{
    QMenu menu(main_window());
    menu.setStyleSheet(menu_style());
    int result = 0;
    std::set<std::string> taken;
    // fill() writes nothing into the caller's list this way, and submenus that fill on opening
    // refer to this copy, which lives until the return.
    std::vector<MenuItem> offered = items;
    fill(menu, offered, taken, [&result](int command) { result = command; });
    const Rect content = window.content();
    menu.popup(desk_widget()->mapToGlobal(QPoint(content.left + at.x, content.top + at.y)));
    // The first usable line is marked, so that the keyboard can start from there.
    for (QAction* action : menu.actions()) {
        if (action->isEnabled() && !action->isSeparator()) {
            menu.setActiveAction(action);
            break;
        }
    }
    // popup() returns at once, but the menu and result are local, so the function must wait here.
    wait_until([&menu] { return !menu.isVisible(); });
    return result;
}

}

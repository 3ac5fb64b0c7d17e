/*
 * Starts Qt, opens the main window and takes both down again. start() builds the application, then
 * the event queue, then the window with its desk and menu bar; end() undoes this. Keys, closing,
 * activation and files to open aren't dealt with on the spot but put in the queue as events for
 * the program. The functions that set title, links, greeting and status pass their texts to the
 * window, so they need a start() that succeeded.
 */
#include "kt4/platform/main_window.h"

#include "kt4/base/timer.h"
#include "kt4/base/worker.h"
#include "kt4/platform/clock.h"
#include "kt4/platform/colours.h"
#include "kt4/platform/desk_links.h"
#include "kt4/platform/events.h"
#include "kt4/platform/keys.h"
#include "kt4/platform/menus.h"
#include "kt4/platform/painter.h"
#include "kt4/platform/readers.h"
#include "kt4/platform/session_end.h"
#include "kt4/platform/toolkit_text.h"
#include "kt4/platform/window_frame.h"

#include <QApplication>
#include <QFileOpenEvent>
#include <QIconEngine>
#include <QLabel>
#include <QLibraryInfo>
#include <QMainWindow>
#include <QMenuBar>
#include <QProxyStyle>
#include <QScreen>
#include <QSessionManager>
#include <QTextLayout>
#include <QTranslator>

#include <algorithm>
#include <cstdio>
#include <sstream>

namespace platform {

namespace {

// Catches the desktop's request to open a file and passes the path to hand_over_file(). Other
// events take Qt's usual way.
class Application : public QApplication {
public:
    using QApplication::QApplication;

protected:
    bool event(QEvent* event) override
    {
        if (event->type() != QEvent::FileOpen)
            return QApplication::event(event);
        hand_over_file(static_cast<QFileOpenEvent*>(event)->file().toStdString());
        return true;
    }
};

// Has the keyboard while no window is open. A click on it, or on a title bar, takes the keyboard from nobody.
class Desk : public QWidget {
public:
    Desk()
    {
        setAutoFillBackground(true);
        // Without tracking, Qt reports moves only while a button is down, and the cursor wouldn't
        // change over a link.
        setMouseTracking(true);
        QPalette ground = palette();
        ground.setColor(QPalette::Window, QColor::fromRgba(colours.desk));
        setPalette(ground);
    }

    // The old links belong to the old line, so they go with it; set_links() also throws away the
    // layout and asks for a repaint. New links must therefore be set after the greeting.
    void greet(const QString& words, const QString& below)
    {
        heading = words;
        line.setText(below);
        set_links({});
    }
    void set_links(std::vector<DeskLink> wanted)
    {
        links = std::move(wanted);
        // The links' colours are part of the layout, so it is cleared here, and laid_out() makes
        // it anew when it is next needed.
        line.clearLayout();
        update();
    }

private:
    // Nothing is measured before it is looked at.
    QTextLine laid_out() const
    {
        // No lines means that the layout was cleared. It is kept afterwards, which is why the
        // member is mutable: painting and the mouse both come through here.
        if (line.lineCount() == 0) {
            QList<QTextLayout::FormatRange> coloured;
            for (const DeskLink& link : links) {
                const QString words = to_toolkit(link.words);
                QTextLayout::FormatRange range;
                // The words of a link must stand in the line, and the first place where they do is
                // taken: in "Open or create" the link "create" starts at 8 and is 6 long.
                range.start = static_cast<int>(line.text().indexOf(words));
                range.length = static_cast<int>(words.size());
                range.format.setForeground(QColor::fromRgba(colours.accent));
                coloured.push_back(range);
            }
            line.setFont(toolkit_font({}));
            line.setFormats(coloured);
            line.beginLayout();
            line.createLine();
            line.endLayout();
        }
        return line.lineAt(0);
    }
    QRect line_place() const
    {
        const int length = static_cast<int>(laid_out().naturalTextWidth());
        // With a desk of 1000 by 800 and a text 300 long this gives left 350 and top 332, just
        // below the heading, which paintEvent() sets from 288 to 328 by the same two fifths of the
        // height.
        return {(width() - length) / 2, height() * 2 / 5 + 12, length, 24};
    }
    QRect place_of(const DeskLink& link) const
    {
        const QString words = to_toolkit(link.words);
        const int begin = static_cast<int>(line.text().indexOf(words));
        // Where the text has its edge before this letter, rounded to whole pixels and counted from
        // the start of the line.
        const auto edge = [&](qsizetype letter) {
            return static_cast<int>(laid_out().cursorToX(static_cast<int>(letter)) + 0.5);
        };
        const QRect place = line_place();
        return {place.left() + edge(begin), place.top(), edge(begin + words.size()) - edge(begin),
            place.height()};
    }
    const DeskLink* link_at(QPoint at) const
    {
        const auto found
            = std::ranges::find_if(links, [&](const DeskLink& link) { return place_of(link).contains(at); });
        // The same condition as in paintEvent(): a link that isn't drawn must not be clickable.
        // The pointer leads into links and holds only until the next set_links().
        return heading.isEmpty() || !windows().empty() || found == links.end() ? nullptr : &*found;
    }

protected:
    void paintEvent(QPaintEvent*) override
    {
        if (heading.isEmpty() || !windows().empty())
            return;
        constexpr int logo = 56;
        const int middle = height() * 2 / 5;
        QPainter painter(this);
        paint_icon(painter, Icon::logo, QRect((width() - logo) / 2, middle - logo - 44, logo, logo),
            colours.back_border);
        painter.setPen(QColor::fromRgba(colours.label));
        painter.setFont(toolkit_font({24, true}));
        painter.drawText(QRect(0, middle - 32, width(), 40), Qt::AlignCenter, heading);
        const QRect place = line_place();
        // The text is centred in the height of its place, which is taller than one line.
        line.draw(&painter, place.topLeft() + QPointF(0, (place.height() - laid_out().height()) / 2));
        painter.setPen(QColor::fromRgba(colours.accent));
        for (const DeskLink& link : links) {
            const QRect below = place_of(link);
            // QRect::bottom() is the last row inside: a place from 332 that is 24 high ends at
            // 355, and the underline lies at 353.
            painter.drawLine(below.left(), below.bottom() - 2, below.right(), below.bottom() - 2);
        }
    }
    void mouseMoveEvent(QMouseEvent* mouse) override
    {
        setCursor(link_at(mouse->pos()) ? Qt::PointingHandCursor : Qt::ArrowCursor);
    }
    // Qt would use Tab to move the focus before keyPressEvent() sees it. Refusing lets Tab arrive
    // there like other keys.
    bool focusNextPrevChild(bool) override { return false; }
    void keyPressEvent(QKeyEvent* key) override
    {
        // A key that means nothing to the program is ignored, so that Qt offers it to the parent
        // widget.
        Event event = from_toolkit(*key);
        if (event.key != Key::none)
            enqueue(std::move(event));
        else
            key->ignore();
    }
    void mousePressEvent(QMouseEvent* mouse) override
    {
        // The refusal is asked first, so a link doesn't open while clicks are refused. The link's
        // action is handed to post() and not called from within the mouse handler.
        if (refuse_click(nullptr))
            beep();
        else if (const DeskLink* link = link_at(mouse->pos()))
            post(link->open);
    }
    void resizeEvent(QResizeEvent*) override { enqueue({.kind = EventKind::desk_resized}); }

private:
    QString heading;
    mutable QTextLayout line;
    std::vector<DeskLink> links;
};

// Holds the desk in its middle and the status text in the corner of the menu bar. It keeps the
// full texts of the status and shortens them anew for each width. Closing and activation are only
// reported to the queue.
class MainWindow : public QMainWindow {
public:
    // Belongs to the window from setCentralWidget() on and is deleted with it.
    Desk* desk = new Desk;

    MainWindow()
    {
        setCentralWidget(desk);
        // Some desktops move a native menu bar out of the window, and the status text in its
        // corner would have no place.
        menuBar()->setNativeMenuBar(false);
        menuBar()->setStyleSheet(menu_style());
        menuBar()->setCornerWidget(status, Qt::TopRightCorner);
        status->setContentsMargins(0, 0, 12, 0);
        status->setMinimumHeight(33);  // of the menu bar, so that both texts stand on one line
        status->setStyleSheet(QStringLiteral("color: %1").arg(QColor::fromRgba(colours.label).name()));
    }

    void set_status(const QString& whose, const QString& about)
    {
        firm = whose;
        facts = about;
        fit_status();
    }

protected:
    void resizeEvent(QResizeEvent* event) override
    {
        QMainWindow::resizeEvent(event);
        fit_status();
    }
    void closeEvent(QCloseEvent* event) override
    {
        // The window must not close by itself: the program decides when it takes the quit event,
        // and end() destroys the window.
        event->ignore();
        enqueue({.kind = EventKind::quit});
    }
    void changeEvent(QEvent* event) override
    {
        // The value is 1 when the window becomes active and 0 when it loses this.
        if (event->type() == QEvent::ActivationChange)
            enqueue({.kind = EventKind::activate, .value = isActiveWindow()});
        QMainWindow::changeEvent(event);
    }

private:
    // Beside the menus, which come first.
    void fit_status()
    {
        if (firm.isEmpty() && status->text().isEmpty())
            return;
        constexpr int gap = 24;
        constexpr int narrowest_firm = 40;  // less of its name says nothing
        const auto show = [this](const QString& text) {
            status->setText(text);
            menuBar()->setCornerWidget(status, Qt::TopRightCorner);  // gives it its new width
        };
        // The label is emptied before measuring, so that its old width doesn't take room from the
        // menus whose right end is read below.
        if (!status->text().isEmpty())
            show({});
        const QList<QAction*> menus = menuBar()->actions();
        const int end = menus.isEmpty() ? 0 : menuBar()->actionGeometry(menus.constLast()).right();
        // A window 1000 wide whose menus end at 400 leaves 1000 - 400 - 24 - 12 = 564. Never below
        // 0, however narrow the window.
        const int room = std::max(0, width() - end - gap - status->contentsMargins().right());
        const QFontMetrics metrics = status->fontMetrics();
        const QString between = QStringLiteral("  ·  ");
        const QString behind_firm = facts.isEmpty() ? QString() : between + facts;
        const int room_of_firm = room - metrics.horizontalAdvance(behind_firm);
        // Three steps, from most to least: the firm, shortened if need be, with all facts; the
        // facts alone; the first fact, cut at its left. With a room of 200 and facts of 150 the
        // firm gets 50 and is shown. With a room of 180 it gets 30, which is enough only for a
        // name that fits in it whole.
        if (room_of_firm >= std::min(metrics.horizontalAdvance(firm), narrowest_firm))
            show(metrics.elidedText(firm, Qt::ElideRight, room_of_firm) + behind_firm);
        else if (metrics.horizontalAdvance(facts) <= room)
            show(facts);
        else
            show(metrics.elidedText(facts.section(between, 0, 0), Qt::ElideLeft, room));
    }

    QLabel* status = new QLabel;
    QString firm;
    QString facts;
};

}

static std::unique_ptr<Application> application;
// Declared after the application and so destroyed before it: no widget may outlive the
// QApplication.
static std::unique_ptr<MainWindow> window;

QWidget* main_window()
{
    return window.get();
}
QWidget* desk_widget()
{
    return window ? window->desk : nullptr;
}
QMenuBar* menu_bar()
{
    return window ? window->menuBar() : nullptr;
}

static constexpr const char* no_display = "Norvo non trova uno schermo: va avviato da una sessione grafica.";

// A variable that is set but empty counts as not set.
static bool is_set(const char* variable)
{
    const char* value = std::getenv(variable);
    return value && *value;
}

// The toolkit ends the process when a display that the environment names doesn't answer: at least the user
// gets a line that he understands.
static void explain_fatal(QtMsgType type, const QMessageLogContext&, const QString& message)
{
    // Other messages are dropped as long as this handler is installed, which is while the
    // application is constructed.
    if (type != QtFatalMsg)
        return;
    // Only the first line of Qt's message, in brackets below our own.
    std::fprintf(stderr, "%s\n(%s)\n", no_display, message.section('\n', 0, 0).toUtf8().constData());
    // Qt would abort the process after a fatal message. This ends it earlier, with code 1 and
    // without running destructors on an application that is half built.
    std::_Exit(1);
}

static QPalette light_palette()
{
    const auto colour = [](Colour value) { return QColor::fromRgba(value); };
    // From this one colour Qt works out the shades for the other roles; those set below replace
    // what it found.
    QPalette palette(colour(colours.back_title));
    palette.setColor(QPalette::Base, colour(colours.window));
    palette.setColor(QPalette::WindowText, colour(colours.text));
    palette.setColor(QPalette::Text, colour(colours.text));
    palette.setColor(QPalette::ButtonText, colour(colours.text));
    palette.setColor(QPalette::Highlight, colour(colours.selected_text));
    palette.setColor(QPalette::HighlightedText, colour(colours.text));
    return palette;
}

static QPixmap painted(Icon icon, int size, Colour colour)
{
    QPixmap picture(size, size);
    // A new pixmap has undefined contents, so it must be filled even where nothing is drawn.
    picture.fill(Qt::transparent);
    QPainter painter(&picture);
    paint_icon(painter, icon, picture.rect(), colour);
    return picture;
}

namespace {

// Every menu bar asks for the arrow that it shows when it doesn't fit. The toolkit would look for it in a
// file, and load for that all that it has for pictures of other kinds.
struct Style : QProxyStyle {
    Style()
        : QProxyStyle(QStringLiteral("Fusion"))
    {
    }
    QIcon standardIcon(
        StandardPixmap wanted, const QStyleOption* option, const QWidget* widget) const override
    {
        if (wanted != SP_ToolBarHorizontalExtensionButton)
            return QProxyStyle::standardIcon(wanted, option, widget);
        return painted(Icon::arrow_right, 16, colours.text);
    }
};

// Painted in the sizes that the desktop asks for.
struct ProgramIcon : QIconEngine {
    void paint(QPainter* painter, const QRect& place, QIcon::Mode, QIcon::State) override
    {
        paint_icon(*painter, Icon::logo, place, colours.accent);
    }
    QPixmap pixmap(const QSize& size, QIcon::Mode, QIcon::State) override
    {
        // A pixmap is always square, by the shorter side: 48 by 32 gives 32 by 32.
        return painted(Icon::logo, std::min(size.width(), size.height()), colours.accent);
    }
    // The engine has no state, so a new one is as good as a copy.
    QIconEngine* clone() const override { return new ProgramIcon; }
};

}

// The screen that holds most of the wanted place, or else the first one.
static QRect screen_for(const QRect& wanted)
{
    QRect best = QGuiApplication::primaryScreen()->availableGeometry();
    int most = 0;
    for (const QScreen* screen : QGuiApplication::screens()) {
        // Without an overlap the intersection isn't valid, and the primary screen stays. An empty
        // wanted place, as for a first start, ends there too.
        const QRect common = screen->availableGeometry().intersected(wanted);
        if (common.isValid() && common.width() * common.height() > most) {
            most = common.width() * common.height();
            best = screen->availableGeometry();
        }
    }
    if (QGuiApplication::platformName() == u"offscreen")
        return best.united({0, 0, 1280, 800});  // its screen is smaller than our cards, and nobody sees it
    return best;
}

// Reads what desk_place() wrote, such as "100 80 1200 760 0": left, top, width, height, maximised.
// A text that is empty, incomplete or has a size of 0 or less counts as unknown. A known place is
// cut to the size of its screen and moved inside it, since the screens may have changed in the
// meantime.
static void restore_place(std::string_view place)
{
    int left = 0, top = 0, width = 0, height = 0, maximised = 0;
    std::istringstream text {std::string(place)};
    const bool known = text >> left >> top >> width >> height >> maximised && width > 0 && height > 0;
    const QRect whole = screen_for(known ? QRect(left, top, width, height) : QRect());
    const bool has_frame = QGuiApplication::platformName() != u"offscreen";
    const QRect screen = has_frame ? whole.adjusted(4, 32, -4, -8) : whole;  // the desktop adds its frame
    // Without a known place the window starts maximised on a real desktop. The geometry set below
    // is then the one to which it returns.
    maximised |= !known && (has_frame || screen.height() < 800);
    const int usual_height = has_frame ? 800 : screen.height();
    QRect wanted(left, top, std::min(known ? width : screen.width(), screen.width()),
        std::min(known ? height : usual_height, screen.height()));
    if (!known)
        wanted.moveCenter(screen.center());
    // The + 1 is there because QRect::right() is the last column inside: on a screen from 0 to
    // 1919 a window 1200 wide may start at 720 at most, so a wanted 1500 becomes 720. The sizes
    // were cut to the screen above, else the upper limit could fall below the lower one, which
    // std::clamp doesn't allow.
    wanted.moveLeft(std::clamp(wanted.left(), screen.left(), screen.right() + 1 - wanted.width()));
    wanted.moveTop(std::clamp(wanted.top(), screen.top(), screen.bottom() + 1 - wanted.height()));
    window->setGeometry(wanted);
    if (maximised)
        window->setWindowState(Qt::WindowMaximized);
}

std::string desk_place()
{
    if (!window)
        return {};
    // For a maximised window geometry() would give the whole screen, and the place to return to
    // would be lost.
    const QRect place = window->isMaximized() ? window->normalGeometry() : window->geometry();
    std::ostringstream text;
    text << place.left() << ' ' << place.top() << ' ' << place.width() << ' ' << place.height() << ' '
         << window->isMaximized();
    return text.str();
}

// The toolkit's own words, as in its dialogs for files.
static void speak_italian()
{
    // Static because installTranslator() doesn't take ownership: the translator must live as long
    // as the application uses it. If the file isn't found, Qt keeps its built-in words.
    static QTranslator words;
    if (words.load(QStringLiteral("qtbase_it"), QLibraryInfo::path(QLibraryInfo::TranslationsPath)))
        QApplication::installTranslator(&words);
}

static bool (*session_must_stay)() = nullptr;

void install_session_guard(bool (*must_stay)())
{
    session_must_stay = must_stay;
}

// The desktop waits no longer than this takes, and the question comes only afterwards.
static void session_ends(QSessionManager& session)
{
    // Cancelling keeps the session alive only when something must stay and the desktop lets the
    // program object. The quit event is queued in both cases.
    if (session_must_stay && session_must_stay() && session.allowsInteraction())
        session.cancel();
    enqueue({.kind = EventKind::quit});
}

// Returns 0, or not_found with a text for the user in why. argc and argv must live as long as the
// application, because QApplication keeps referring to them.
Result start(int& argc, char** argv, std::string_view title, std::string_view place, std::string& why)
{
    // Without a display Qt would end the process in the application's constructor. Asking first
    // lets the caller get an ordinary answer.
    if (!is_set("QT_QPA_PLATFORM") && !is_set("DISPLAY") && !is_set("WAYLAND_DISPLAY")) {
        why = no_display;
        return not_found;
    }
    const QtMessageHandler before = qInstallMessageHandler(explain_fatal);
    application = std::make_unique<Application>(argc, argv);
    qInstallMessageHandler(before);
    // Can be asked only now, because Qt's fonts need an application. Resetting it on failure
    // leaves nothing for end() to do.
    if (!fonts_present()) {
        application.reset();
        why = "Manca il carattere Roboto: installa il pacchetto fonts-roboto-unhinted.";
        return not_found;
    }
    // The program ends by its quit event, not because a last window was closed.
    QApplication::setQuitOnLastWindowClosed(false);
    speak_italian();
    // The application takes ownership of the style.
    QApplication::setStyle(new Style);
    QApplication::setPalette(light_palette());
    QApplication::setFont(toolkit_font({}));
    // Must be direct: the session manager waits only while the signal is being handled, so a
    // queued call would object too late.
    QObject::connect(application.get(), &QGuiApplication::commitDataRequest, application.get(), session_ends,
        Qt::DirectConnection);
    QGuiApplication::setDesktopFileName("norvo");
    QGuiApplication::setWindowIcon(QIcon(new ProgramIcon));
    install_clock(read_clock);
    install_tick_source(ticks);
    install_main_post(post);
    install_readers();
    // Before the window, because showing it already produces events: its resizing and its
    // activation.
    open_queue();
    window = std::make_unique<MainWindow>();
    set_desk_title(title);
    // The place is set before the window is shown, so that it doesn't appear elsewhere first and
    // jump.
    restore_place(place);
    window->show();
    window->activateWindow();
    window->desk->setFocus();
    return 0;
}

// May be called without a start(), after a failed one or twice: without an application it does
// nothing.
void end()
{
    if (!application)
        return;
    close_queue();
    // While the window still exists, because the menus are deleted from its menu bar.
    forget_menus();
    window.reset();
    application.reset();
}

Size desk_size()
{
    return window ? Size {window->desk->width(), window->desk->height()} : Size {};
}

// The path only waits in the queue. The window comes to the front at once, so that the user sees
// where his file goes.
void hand_over_file(std::string path)
{
    enqueue({.kind = EventKind::open_file, .text = std::move(path)});
    window->raise();
    window->activateWindow();
}

void set_desk_title(std::string_view title)
{
    window->setWindowTitle(to_toolkit(title));
}

// Call this after set_desk_greeting(), which removes the links.
void set_desk_links(std::vector<DeskLink> links)
{
    window->desk->set_links(std::move(links));
}

void set_desk_greeting(std::string_view heading, std::string_view line)
{
    window->desk->greet(to_toolkit(heading), to_toolkit(line));
}

void set_desk_status(std::string_view firm, std::string_view facts)
{
    window->set_status(to_toolkit(firm), to_toolkit(facts));
}

}

// The clipboard, the beep, the busy cursor and the dialogs for files.
#include "kt4/platform/colours.h"
#include "kt4/platform/events.h"
#include "kt4/platform/main_window.h"
#include "kt4/platform/player.h"
#include "kt4/platform/save_dialog.h"
#include "kt4/platform/toolkit_text.h"

#include <QApplication>
#include <QClipboard>
#include <QDesktopServices>
#include <QFileDialog>
#include <QFileSystemModel>
#include <QHeaderView>
#include <QLineEdit>
#include <QPushButton>
#include <QSplitter>
#include <QStandardPaths>
#include <QStyledItemDelegate>
#include <QTreeView>
#include <QUrl>

#include <utility>

namespace platform {

void beep()
{
    QApplication::beep();
}

// Mirrors the toolkit's override cursor. Arrow stands for no override at all, so set_cursor()
// knows from this value whether there is one to take off.
static Cursor cursor_everywhere = Cursor::arrow;

Cursor shown_cursor()
{
    return cursor_everywhere;
}

void set_cursor(Cursor cursor)
{
    // Indexed by the number of the Cursor value, so the order here has to follow that enum.
    static constexpr Qt::CursorShape shapes[]
        = {Qt::ArrowCursor, Qt::IBeamCursor, Qt::CrossCursor, Qt::WaitCursor, Qt::PointingHandCursor};
    // The toolkit keeps override cursors on a stack. The old one is popped before another is
    // pushed, so the stack holds at most one from here: from wait to cross pops once and pushes
    // once, from wait to arrow just pops.
    if (std::exchange(cursor_everywhere, cursor) != Cursor::arrow)
        QGuiApplication::restoreOverrideCursor();
    if (cursor != Cursor::arrow)
        QGuiApplication::setOverrideCursor(shapes[static_cast<int>(cursor)]);
}

std::string clipboard_text()
{
    return QGuiApplication::clipboard()->text().toStdString();
}
void set_clipboard_text(std::string_view text)
{
    QGuiApplication::clipboard()->setText(to_toolkit(text));
}

namespace {

// Goes on the date column of the file list and changes nothing but the text shown. Sorting and the
// model's data stay as they are.
class ItalianDates : public QStyledItemDelegate {
public:
    using QStyledItemDelegate::QStyledItemDelegate;

protected:
    void initStyleOption(QStyleOptionViewItem* option, const QModelIndex& index) const override
    {
        // The base fills in the text first. Called after the change, it would overwrite the date
        // again.
        QStyledItemDelegate::initStyleOption(option, index);
        // An index of another model keeps the text that the base gave it.
        if (const auto* files = qobject_cast<const QFileSystemModel*>(index.model()))
            option->text = files->lastModified(index).toString(u"dd/MM/yyyy  HH:mm");
    }
};

}

// The folders beside the present one with files to choose from: each company has its own.
static QStringList folders_beside(const QFileDialog& dialog)
{
    // Bounds the sidebar and also the work: once twelve are found, the size test comes first and
    // no further folder is listed.
    constexpr int most = 12;
    QStringList found;
    QDir above = dialog.directory();
    // Takes the patterns out of the first filter as filters() builds it: "PDF (*.pdf *.PDF)" gives
    // "*.pdf *.PDF)" after the last bracket, then loses its end and splits in two. A bracket in
    // the title does no harm.
    const QStringList patterns = dialog.nameFilters().value(0).section(u'(', -1).chopped(1).split(u' ');
    // Just for opening files. The pattern "*" would match nearly any folder, and the root has
    // nothing above it.
    if (dialog.fileMode() != QFileDialog::ExistingFile || patterns.contains(u"*") || !above.cdUp())
        return found;
    // The present folder is among these too; give_look() drops what it already has.
    for (const QFileInfo& folder : above.entryInfoList(QDir::Dirs | QDir::NoDotAndDotDot, QDir::Name))
        if (found.size() < most && !QDir(folder.filePath()).entryList(patterns, QDir::Files).isEmpty())
            found += folder.filePath();
    return found;
}

// The toolkit's own dialog, on desktops that bring none: wide, with room for names, and no columns that say
// nothing.
static void give_look(QFileDialog& dialog)
{
    // The column numbers of the toolkit's file system model.
    constexpr int name = 0, size = 1, kind = 2, date = 3;
    // At most 40 less than the main window each way: with a main window of 800 by 600 the dialog
    // gets 760 by 460.
    dialog.resize(QSize(860, 460).boundedTo(main_window()->size() - QSize(40, 40)));
    dialog.setViewMode(QFileDialog::Detail);
    QList<QUrl> folders;
    // The order here is the order in the sidebar. Folders that don't exist are skipped, and so are
    // repeated ones, as when the dialog already stands in the documents.
    for (const QString& folder :
        QStringList {QDir::homePath(), QStandardPaths::writableLocation(QStandardPaths::DocumentsLocation),
            dialog.directory().path()}
            + folders_beside(dialog))
        if (QFileInfo(folder).isDir() && !folders.contains(QUrl::fromLocalFile(folder)))
            folders += QUrl::fromLocalFile(folder);
    dialog.setSidebarUrls(folders);
    if (auto* sides = dialog.findChild<QSplitter*>())
        sides->setSizes({170, 660});
    if (auto* files = dialog.findChild<QTreeView*>()) {
        // A view doesn't own its delegates, so the list is made the parent and deletes this one
        // with itself.
        files->setItemDelegateForColumn(date, new ItalianDates(files));
        QHeaderView* titles = files->header();
        // The last column must not stretch, or it would compete with the name for the spare width.
        titles->setStretchLastSection(false);
        titles->hideSection(kind);
        titles->setSectionResizeMode(name, QHeaderView::Stretch);
        titles->resizeSection(size, 110);
        titles->resizeSection(date, 150);
    }
    for (QPushButton* button : dialog.findChildren<QPushButton*>())
        button->setIcon({});
    // Gives the form "#rrggbb" that style sheets read; the alpha is left out.
    const auto colour = [](Colour value) { return QColor::fromRgba(value).name(); };
    dialog.setStyleSheet(
        QStringLiteral("QFileDialog { background: %1 } QTreeView::item { height: 24px }"
                       "QPushButton { min-width: 80px; height: 26px; border: 1px solid %2;"
                       "  border-radius: 4px; background: %1 }"
                       "QPushButton:default:enabled { background: %3; border-color: %3; color: %1 }")
            .arg(colour(colours.window), colour(colours.back_border), colour(colours.accent)));
}

// Shows a dialog whose mode and filters the caller has already set, and waits for its end. The
// result is empty when the user cancels or when `is_over` turns true first. With a player no
// dialog opens and its answer is returned as it is.
static std::optional<std::string> ask(QFileDialog& dialog, std::string_view title, std::string_view start,
    const std::function<bool()>& is_over = {})
{
    if (player())
        return player()->file(title);
    dialog.setWindowTitle(to_toolkit(title));
    dialog.setOption(QFileDialog::HideNameFilterDetails);
    // A name alone lies where the last file did.
    static QString last_folder = QStandardPaths::writableLocation(QStandardPaths::DocumentsLocation);
    // Looked at on each call, since the remembered folder may have been removed in the meantime.
    if (!QFileInfo(last_folder).isDir())
        last_folder = QDir::homePath();
    // `start` may be a folder, a path or a bare name. "/a/b/x.pdf" opens /a/b with x.pdf filled
    // in, "x.pdf" opens the last folder with that name, and an empty one opens the last folder
    // with no name.
    const QFileInfo place(to_toolkit(start));
    const bool has_folder = start.find('/') != start.npos;
    dialog.setDirectory(place.isDir() ? place.filePath() : has_folder ? place.path() : last_folder);
    if (!place.isDir() && !start.empty())
        dialog.selectFile(place.fileName());
    // Comes after the folder and the filters are set, because folders_beside() reads both.
    give_look(dialog);
    // Returns at once; wait_until() then keeps the screen going until the dialog is hidden.
    dialog.open();
    wait_until([&] { return !dialog.isVisible() || (is_over && is_over()); });
    // Still visible means that `is_over` ended the wait. Rejecting hides the dialog and makes the
    // result below a refusal.
    if (dialog.isVisible())
        dialog.reject();
    main_window()->activateWindow();  // it and its question close at once: some desktops choose neither
    if (dialog.result() != QDialog::Accepted || dialog.selectedFiles().isEmpty())
        return std::nullopt;
    const QFileInfo chosen(dialog.selectedFiles().constFirst());  // perhaps typed with its folder
    // From ask_folder() the choice is itself the folder to remember; for a file it is the folder
    // around it.
    const QString folder = chosen.isDir() ? chosen.filePath() : chosen.path();
    if (!folder.contains(QStringLiteral("/.")))  // archives lie in hidden folders: nobody would find his PDF
        last_folder = folder;
    return chosen.filePath().toStdString();
}

// Tells a real ending from a dot inside a name: two to four characters, the first a letter.
// "x.pdf" has one; "S.r.l" leaves "l", too short, and "31.12.2026" leaves "2026", which starts
// with a digit.
static bool has_ending(const QString& path)
{
    const QString ending = QFileInfo(path).suffix();
    return ending.size() >= 2 && ending.size() <= 4 && ending.at(0).isLetter();
}

namespace {

// The toolkit takes "Rossi S.r.l" and "Bilancio 31.12.2026" for names that have their ending.
class SaveDialog : public QFileDialog {
public:
    using QFileDialog::QFileDialog;

protected:
    void accept() override
    {
        const QString path = selectedFiles().value(0);
        auto* name = findChild<QLineEdit*>();  // a desktop's own dialog has none
        // The ending goes into the name field before the base accepts, so its question about
        // overwriting concerns the full name. A path that exists stays as typed, which also lets a
        // folder be entered.
        if (name && !defaultSuffix().isEmpty() && !has_ending(path) && !QFileInfo::exists(path))
            name->setText(name->text() + '.' + defaultSuffix());
        QFileDialog::accept();
    }
};

}

// Makes "PDF (*.pdf *.PDF)" from the title "PDF" and the ending ".pdf", followed by the filter for
// all files. Without endings that last one stands alone, and folders_beside() then finds its "*"
// and adds nothing.
static QStringList filters(const FileFilter& filter)
{
    QStringList patterns;
    for (const std::string& ending : filter.endings) {  // not every desktop's dialog overlooks capitals
        const QString pattern = '*' + QString::fromStdString(ending);
        patterns << pattern.toLower() << pattern.toUpper();
    }
    QStringList result;
    if (!patterns.isEmpty())
        result += QString::fromStdString(filter.title) + " (" + patterns.join(' ') + ')';
    return result += QStringLiteral("Tutti i file (*)");
}

std::optional<std::string> ask_open_file(
    std::string_view title, const FileFilter& filter, std::string_view start)
{
    QFileDialog dialog(main_window());
    // This mode is also what makes folders_beside() look for neighbours.
    dialog.setFileMode(QFileDialog::ExistingFile);
    dialog.setNameFilters(filters(filter));
    return ask(dialog, title, start);
}

std::optional<std::string> ask_save_file(
    std::string_view title, const FileFilter& filter, std::string_view start)
{
    return ask_save_file(title, filter, start, {});
}

std::optional<std::string> ask_save_file(std::string_view title, const FileFilter& filter,
    std::string_view start, const std::function<bool()>& is_over)
{
    SaveDialog dialog(main_window());
    dialog.setAcceptMode(QFileDialog::AcceptSave);
    dialog.setNameFilters(filters(filter));
    // The first ending is the one that gets added. The toolkit removes its leading dot, which is
    // why the dot is put back wherever the suffix is appended.
    if (!filter.endings.empty())
        dialog.setDefaultSuffix(QString::fromStdString(filter.endings.front()));
    const std::optional<std::string> chosen = ask(dialog, title, start, is_over);
    if (!chosen || player() || dialog.defaultSuffix().isEmpty())
        return chosen;
    // A desktop's own dialog leaves such names as they are, and has asked about no other file.
    const QString path = QString::fromStdString(*chosen);
    const QString whole = path + '.' + dialog.defaultSuffix();
    // "Rossi S.r.l" becomes "Rossi S.r.l.pdf", unless that file exists: the user hasn't agreed to
    // overwrite it, so his own name is returned. Names completed by SaveDialog already have their
    // ending and leave here unchanged.
    if (has_ending(path) || QFileInfo::exists(path) || QFileInfo::exists(whole))
        return chosen;
    return whole.toStdString();
}

std::optional<std::string> ask_folder(std::string_view title, std::string_view start)
{
    QFileDialog dialog(main_window());
    dialog.setFileMode(QFileDialog::Directory);
    dialog.setOption(QFileDialog::ShowDirsOnly);
    dialog.setLabelText(QFileDialog::Accept, QStringLiteral("Scegli"));
    return ask(dialog, title, start);
}

// With a player the address is reported to it and nothing is opened; that counts as success.
static bool open_url(const QUrl& url)
{
    if (!player())
        return QDesktopServices::openUrl(url);
    player()->opened(url.toString().toStdString());
    return true;
}

bool open_document(std::string_view path)
{
    // Built as a local file, so a "#" or "%" in a name stays part of the name.
    return open_url(QUrl::fromLocalFile(to_toolkit(path)));
}

// Addresses come from records that anyone may have typed: only these three kinds are opened.
bool open_address(std::string_view address)
{
    // Strict, so a malformed address becomes invalid instead of being repaired into something
    // else. One without a scheme is refused below.
    const QUrl url(to_toolkit(address), QUrl::StrictMode);
    const QString scheme = url.scheme().toLower();
    if (!url.isValid() || (scheme != u"http" && scheme != u"https" && scheme != u"mailto"))
        return false;
    return open_url(url);
}

}

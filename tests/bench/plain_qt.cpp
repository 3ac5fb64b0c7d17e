/*
 * Does with Qt's stock widgets what the benches time against them: a key answered, a letter typed,
 * a table paged, a window opened, a PDF written. type_and_erase and page_down show their window
 * first and return a closure that only presses keys; the closure of open_window builds and drops a
 * window at each call. Keys go through press, which hands them straight to a widget and then
 * drains the event queue. The widgets need a QApplication, which only answer_a_key makes for
 * itself.
 */
#include "tests/bench/plain_qt.h"

#include <QAbstractTableModel>
#include <QApplication>
#include <QGridLayout>
#include <QHeaderView>
#include <QKeyEvent>
#include <QLabel>
#include <QLineEdit>
#include <QPainter>
#include <QPdfWriter>
#include <QTableView>
#include <QTimer>

#include <cstdlib>
#include <memory>

namespace plain {

static void press(QWidget* widget, int key, const QString& text = {})
{
    // sendEvent delivers at once and doesn't take ownership, so the event may live on the stack.
    for (const QEvent::Type type : {QEvent::KeyPress, QEvent::KeyRelease}) {
        QKeyEvent event(type, key, Qt::NoModifier, text);
        QCoreApplication::sendEvent(widget, &event);
    }
    // A key only queues the repaint; without this it would fall outside the time of the call.
    QCoreApplication::processEvents();
}

class PlainWindow : public QWidget {
    // _Exit runs no destructors and no exit handlers, so tearing down takes no part in the
    // measure.
    void keyPressEvent(QKeyEvent*) override { std::_Exit(0); }
};

int answer_a_key(int argc, char** argv)
{
    QApplication application(argc, argv);
    PlainWindow window;
    const QLabel words("Premi un tasto", &window);  // whoever shows a word loads the system's fonts
    window.resize(1280, 800);                       // as large as ours
    window.show();
    QCoreApplication::processEvents();
    // Fires once exec runs its loop; the key then ends the process from within keyPressEvent.
    QTimer::singleShot(0, [&] { press(&window, Qt::Key_Down); });
    return QApplication::exec();
}

static std::shared_ptr<QWidget> window_of(int fields)
{
    constexpr int columns = 5;
    auto window = std::make_shared<QWidget>();
    auto* grid = new QGridLayout(window.get());
    for (int i = 0; i < fields; ++i) {
        // Label and edit take two grid columns: i = 7 goes to row 1, columns 4 and 5.
        grid->addWidget(new QLabel("Campo"), i / columns, i % columns * 2);
        auto* edit = new QLineEdit("abc");
        edit->setMaxLength(6);
        grid->addWidget(edit, i / columns, i % columns * 2 + 1);
    }
    window->resize(760, 600);
    window->show();
    // Needs at least one field, as findChild gives null when there is none.
    window->findChild<QLineEdit*>()->setFocus();
    QCoreApplication::processEvents();
    return window;
}

std::function<void()> type_and_erase(int fields)
{
    // The captured pointer keeps the window alive between calls. The letter fits, four of six, and
    // is erased again, so the text is the same for the next call.
    return [window = window_of(fields)] {
        auto* edit = window->findChild<QLineEdit*>();
        press(edit, Qt::Key_A, "a");
        press(edit, Qt::Key_Backspace);
    };
}

std::function<void()> open_window(int fields)
{
    // The returned pointer is dropped at once, so closing the window is timed too.
    return [fields] { window_of(fields); };
}

namespace {

class Rows : public QAbstractTableModel {
public:
    explicit Rows(int count)
        : count(count)
    {
    }
    int rowCount(const QModelIndex&) const override { return count; }
    int columnCount(const QModelIndex&) const override { return 3; }
    QVariant data(const QModelIndex& cell, int role) const override
    {
        if (role != Qt::DisplayRole)
            return {};
        return cell.column() == 0 ? QString::number(cell.row() + 1) : QString("Ferramenta Bianchi");
    }

private:
    int count;
};

}

std::function<void()> page_down(int rows)
{
    // setModel doesn't take ownership, so the closure has to hold the model as well as the table.
    auto model = std::make_shared<Rows>(rows);
    auto table = std::make_shared<QTableView>();
    table->setModel(model.get());
    table->setSelectionBehavior(QAbstractItemView::SelectRows);
    table->verticalHeader()->hide();
    table->verticalHeader()->setDefaultSectionSize(24);
    table->horizontalHeader()->setStretchLastSection(true);
    table->resize(760, 600);
    table->show();
    table->setFocus();
    table->selectRow(0);
    return [model, table, rows] {
        press(table.get(), table->currentIndex().row() == rows - 1 ? Qt::Key_Home : Qt::Key_PageDown);
    };
}

void write_pdf(const std::string& path, const std::vector<std::vector<Text>>& pages)
{
    QPdfWriter writer(QString::fromStdString(path));
    writer.setPageOrientation(QPageLayout::Landscape);
    QPainter painter(&writer);
    painter.setFont(QFont(QStringLiteral("Roboto"), 8));
    // Positions come in points, 72 to the inch, and drawText wants dots: at 1200 dots per inch x =
    // 36 becomes 600.
    const double dots = writer.resolution() / 72.0;
    for (const std::vector<Text>& page : pages) {
        // The painter begins on a page that is open already, so only later pages ask for a new
        // one.
        if (&page != pages.data())
            writer.newPage();
        for (const Text& text : page)
            painter.drawText(QPointF(text.x, text.y) * dots, QString::fromStdString(text.words));
    }
}

}

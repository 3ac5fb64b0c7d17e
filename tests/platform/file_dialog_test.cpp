/*
 * Drives the Qt file dialogs behind ask_open_file and ask_save_file with nobody at the screen.
 * Those calls block, so agree_soon has to come before them: its timer goes off inside the dialog's
 * own event loop and accepts it. The folder of the last file carries over from one call to the
 * next, and the paths expected of the saves rest on the open that precedes them.
 */
#include "desk_fixture.h"

#include <QApplication>
#include <QFileDialog>
#include <QLineEdit>
#include <QTimer>

#include <filesystem>

// Presses the dialog's button as soon as it is there. `typed` is the name, where somebody types one.
static void agree_soon(const QString& typed = {})
{
    // Copies typed, since the lambda runs only after agree_soon has returned.
    QTimer::singleShot(50, [typed] {
        for (QWidget* widget : QApplication::topLevelWidgets())
            if (auto* dialog = qobject_cast<QFileDialog*>(widget); dialog && dialog->isVisible()) {
                if (!typed.isEmpty())
                    dialog->findChild<QLineEdit*>()->setText(typed);
                // Goes through the meta-object because QFileDialog declares accept() protected.
                QMetaObject::invokeMethod(dialog, "accept");
            }
    });
}

TEST_F(DeskTest, a_new_file_gets_its_ending_and_lies_where_the_last_one_did)
{
    const std::string folder = testing::TempDir() + "dialogs" + std::to_string(getpid());
    std::filesystem::create_directory(folder);
    std::ofstream(folder + "/ESTRATTO.TXT") << "1";
    const platform::FileFilter texts {"Text File", {".txt"}};
    agree_soon();
    EXPECT_EQ(platform::ask_open_file("Apri", texts, folder + "/ESTRATTO.TXT"), folder + "/ESTRATTO.TXT");
    agree_soon();
    EXPECT_EQ(platform::ask_save_file("Salva", texts, "Rossi RIB"), folder + "/Rossi RIB.txt");
    // What follows the last dot here, 2026 or l, is no ending, so .txt is still added; Rossi.csv
    // below keeps the one it was given.
    for (const char* name : {"Bilancio 31.12.2026", "Rossi S.r.l"}) {
        agree_soon(name);
        EXPECT_EQ(platform::ask_save_file("Salva", texts, "Rossi"), folder + "/" + name + ".txt");
    }
    agree_soon("Rossi.csv");
    EXPECT_EQ(platform::ask_save_file("Salva", texts, "Rossi"), folder + "/Rossi.csv");
    std::filesystem::remove_all(folder);
}

TEST_F(DeskTest, a_path_that_was_typed_whole_is_where_the_next_file_lies)
{
    const std::string folder = testing::TempDir() + "typed" + std::to_string(getpid());
    std::filesystem::create_directory(folder);
    std::ofstream(folder + "/ESTRATTO.TXT") << "1";
    const platform::FileFilter texts {"Text File", {".txt"}};
    // The dialog starts in TempDir, so only the typed path can lead the save below into folder.
    agree_soon(QString::fromStdString(folder + "/ESTRATTO.TXT"));
    EXPECT_EQ(platform::ask_open_file("Apri", texts, testing::TempDir()), folder + "/ESTRATTO.TXT");
    agree_soon();
    EXPECT_EQ(platform::ask_save_file("Salva", texts, "Rossi"), folder + "/Rossi.txt");
    std::filesystem::remove_all(folder);
}

TEST_F(DeskTest, what_was_opened_in_a_hidden_folder_brings_no_new_file_there)
{
    const std::string folder = testing::TempDir() + "hidden" + std::to_string(getpid());
    std::filesystem::create_directories(folder + "/.local");
    for (const char* name : {"/ESTRATTO.TXT", "/.local/ARCHIVIO.TXT"})
        std::ofstream(folder + name) << "1";
    const platform::FileFilter texts {"Text File", {".txt"}};
    // The order matters: the hidden folder is opened last, and the save must still go to the
    // visible one before it.
    for (const char* name : {"/ESTRATTO.TXT", "/.local/ARCHIVIO.TXT"}) {
        agree_soon();
        EXPECT_EQ(platform::ask_open_file("Apri", texts, folder + name), folder + name);
    }
    agree_soon();
    EXPECT_EQ(platform::ask_save_file("Salva", texts, "Rossi"), folder + "/Rossi.txt");
    std::filesystem::remove_all(folder);
}

#include "desk_fixture.h"

#include <QApplication>
#include <QFileDialog>
#include <QTimer>

#include <filesystem>

// Presses the dialog's button as soon as it is there.
static void agree_soon()
{
    QTimer::singleShot(50, [] {
        for (QWidget* widget : QApplication::topLevelWidgets())
            if (auto* dialog = qobject_cast<QFileDialog*>(widget); dialog && dialog->isVisible())
                QMetaObject::invokeMethod(dialog, "accept");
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
    std::filesystem::remove_all(folder);
}

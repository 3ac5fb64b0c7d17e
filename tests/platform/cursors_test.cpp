/*
 * Checks that a cursor set weakly covers the main one until the main slot is asked for, as seen in
 * Qt's override cursor.
 */
#include "desk_fixture.h"

#include "kt4/platform/cursors.h"

#include <QCursor>
#include <QGuiApplication>

static int shape()
{
    // Qt gives null while no override cursor is set, which counts as the arrow here.
    const QCursor* cursor = QGuiApplication::overrideCursor();
    return cursor ? cursor->shape() : Qt::ArrowCursor;
}

TEST_F(DeskTest, the_main_cursor_comes_back)
{
    EXPECT_EQ(WPU_SetCursor(cursor_slot::watch), 0);
    EXPECT_EQ(shape(), Qt::WaitCursor);
    EXPECT_EQ(WPU_SetCursorWeak(cursor_slot::hand), 0);
    EXPECT_EQ(shape(), Qt::PointingHandCursor);
    EXPECT_EQ(WPU_SetCursorWeak(40), not_found);
    EXPECT_EQ(WPU_SetCursorWeak(64), bad_argument);
    EXPECT_EQ(WPU_GetCursor(), cursor_slot::hand);
    EXPECT_EQ(WPU_SetCursor(cursor_slot::main), 0);
    EXPECT_EQ(shape(), Qt::WaitCursor);
    platform::set_busy(false);
    EXPECT_EQ(shape(), Qt::ArrowCursor);
}

/*
 * Checks that a heading keeps the size and the cutting of its name when the chip "Salvato" joins
 * it, the pieces being parted by tabs.
 */
#include "kt4/forms/look.h"

#include "tests/platform/desk_fixture.h"
#include "tests/platform/noted_painter.h"

using LookTest = DeskTest;

TEST_F(LookTest, a_name_stands_as_it_is_while_its_card_says_that_it_was_saved)
{
    const std::string name = "Officina Meccanica Fratelli Rossi";
    const auto painted = [&](int width, const std::string& chips) {
        NotedPainter painter;
        forms::paint_text(painter, {0, 0, 26, width}, name + chips, forms::TextRole::heading);
        return painter;
    };
    for (const std::string state : {"", "Cliente", "Altro esercizio"})
        for (int width = 200; width < 600; width += 3) {
            // Both are painted at the same width, so any difference comes from the added chip.
            NotedPainter before = painted(width, '\t' + state);
            NotedPainter saved = painted(width, '\t' + state + "\tSalvato");
            EXPECT_EQ(saved.sizes[name], before.sizes[name]) << state << width;
            EXPECT_EQ(saved.cut, before.cut) << state << width;
        }
    // Here all pieces have room and must really be painted.
    EXPECT_EQ(
        painted(600, "\tCliente\tSalvato").told, (std::vector<std::string> {name, "Cliente", "Salvato"}));
}

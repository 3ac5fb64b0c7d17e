// A wrong source is refused with file, line and what to do, before anybody meets its consequence.
#include "tests/tools/scratch_sources.h"

#include <gtest/gtest.h>

TEST(Compiler, refuses_a_wrong_source_with_file_line_and_advice)
{
    // Each case replaces one piece of the source from colours() and names a part of the first
    // refusal. The numbers follow from that source: ZZDE begins at byte 28 and has 40, so it ends
    // at 68 and a record of 60 is too short. In the form, ZZdt comes after 2 and 40 bytes, hence
    // offset 42, and 0 once it stands first. Line numbers count from the top of the source, so a
    // line added to colours() moves them.
    const struct {
        const char* right;
        const char* wrong;
        const char* refusal;
    } cases[] = {
        {"[28, text 40, Descrizione]", "[27, text 40, Descrizione]",
            ":9: ZZDE begins at byte 27 inside ZZCD"},
        {"length: 80", "length: 80, company: '28:2'", "a key takes byte 28, which each company"},
        {"length: 80", "length: 80, warehouse: '70:20'", "'70:20' is no part of the record"},
        {"length: 80", "length: 80, codes: 'DBCF'", "'DBCF' is no code of a card"},
        {"length: 80", "length: 80, codes: 'TBXX:70'", "there is no archive TBXX"},
        {"length: 80", "length: 80, codes: 'DBCF:76'", "no code of DBCF can stand at byte 76"},
        {"length: 80", "length: 60", ":9: ZZDE ends at byte 68, but the record has only 60"},
        {"rows: [ZZCD, ZZDE, ZZdt]\n  expect: {ZZdt: {offset: 42}}", "rows: [ZZCD, ZZDE]",
            ":10: ZZdt stands in no form, so each save would blank it"},
        {"rows: [ZZCD, ZZDE, ZZdt]", "rows: [ZZdt, ZZCD, ZZDE]",
            ":16: code relies on offset 42, but it is 0"},
        {"rows: [ZZCD, ZZDE, ZZdt]", "rows: [ZZCD, ZZDE, ZZdt, ZZxx]", ":15: the row names 'ZZxx'"},
        {"list: 9100", "list: 9000",
            ":4: the list window's number is always the card's less 10000: write 9100"},
        {"In uso dal", "In uso dal giorno che sta scritto qui",
            ":10: this text has 37 characters, room is for 31"},
        {"Descrizione]", "Descrizione ł]", ":9: the program's characters have no 'ł'"},
        {"text 2,", "letters 2,", ":8: 'letters 2' is no type; known are text"},
        {"{key: yes}", "{keys: yes}", ":8: 'keys' is no option"},
        {"  ZZdt:", "  ZZDE:", ":10: 'ZZDE' stands twice"},
        {"ZZdt: [68, date", "ZZdt: [68, list lzzz", ":10: there is no list lzzz"},
        {"text 40, Descrizione", "code 40 TBXX, Descrizione", ":9: there is no archive TBXX"},
        {"text 2, Codice", "code 2 DBAG, Codice", ":8: the codes of DBAG have 4 characters"},
        {"number: 900", "number: 22", "in the newer of the two write"},
        {"in: Magazzino", "in: Cantina", ":5: there is no menu 'Cantina'"},
        {"keys: [ZZCD, ZZDE fold]", "keys: [ZZDE fold, ZZCD]", ":8: ZZCD is marked {key: yes}"},
        {"keys: [ZZCD", "keys: [ZZXX", ":11: the key names 'ZZXX'"},
        {"columns: [ZZCD, ZZDE]", "columns: [ZZCD, ZZDE", "check brackets"},
        {"columns: [ZZCD, ZZDE]",
            "columns: [ZZCD, ZZDE]\n"
            "form FM02: {id: 19102, table: {columns: due}, only: {due: [date, Data, {required: yes}]}}",
            ":13: due is a column of rows"},
    };
    for (const auto& c : cases) {
        ScratchSources sources;
        std::string text = colours();
        // Guards the cases themselves: if colours() changes and the piece is gone, the test stops
        // here with its text, where replace would throw at npos. Only the first occurrence is
        // replaced, so a piece must be long enough to hit the right place.
        ASSERT_NE(text.find(c.right), text.npos) << c.right;
        text.replace(text.find(c.right), std::string(c.right).size(), c.wrong);
        sources.write("archives/TBZZ.yaml", text);
        const auto refusals = sources.build();
        ASSERT_FALSE(refusals.empty()) << c.wrong;
        // Only the first refusal is compared, since one wrong line may bring others after it. A
        // case therefore depends on the order in which the compiler reports.
        EXPECT_NE(refusals[0].find(c.refusal), std::string::npos) << c.wrong << "\n" << refusals[0];
        EXPECT_NE(refusals[0].find(".yaml:"), std::string::npos) << refusals[0];
        EXPECT_FALSE(std::filesystem::exists(sources.shared() + "/norvo.res"))
            << "half of a wrong source was written";
    }
}

TEST(Compiler, refuses_an_archive_that_would_take_anothers_keys)
{
    ScratchSources sources;
    std::string text = colours();
    // File name and archive name change together, so that the clash is the only thing wrong up
    // front: TBCF and DBCF end in the same two letters, and the refusal names those. Only the
    // first TBZZ is replaced.
    text.replace(text.find("TBZZ"), 4, "TBCF");
    sources.write("archives/TBCF.yaml", text);
    const auto refusals = sources.build();
    ASSERT_FALSE(refusals.empty());
    EXPECT_NE(refusals[0].find("DBCF has CF too"), std::string::npos) << refusals[0];
}

// Whoever copies a source hears at once which numbers to write.
TEST(Compiler, names_a_free_number_for_each_that_is_taken)
{
    ScratchSources sources;
    std::string text = colours();
    const std::string own = "{list: 900, card: 901}";
    // Both numbers are taken, so a refusal is due for each of them, list and card.
    text.replace(text.find(own), own.size(), "{list: 1, card: 2}");
    sources.write("archives/TBZZ.yaml", text);
    const auto refusals = sources.build();
    ASSERT_EQ(refusals.size(), 2);
    EXPECT_NE(
        refusals[0].find("TBZZ.yaml:1: the member 1 stands at data/common/windows.yaml"), std::string::npos)
        << refusals[0];
    // What follows the last "; " is the advice with the free number. The two must differ, or
    // whoever writes both down would make a new clash. A refusal without that separator makes
    // substr throw, which fails the test too.
    const auto proposed = [](const std::string& refusal) { return refusal.substr(refusal.rfind("; ")); };
    EXPECT_NE(proposed(refusals[0]), proposed(refusals[1]));
}

TEST(Compiler, lets_a_panel_say_what_its_work_stores)
{
    ScratchSources sources;
    // Stops inside the braces: each write below adds the word for DBMV and closes them, so the
    // accepted and the refused source differ in nothing else.
    const std::string panel = "panel: ZZJB\nname: Prova\nverb: Prova\nwrites: {DBMG: rewrites, DBMV: ";
    sources.write("panels/ZZJB.yaml", panel + "adds removes}\noptions: {from: [date, Dal]}\n");
    EXPECT_EQ(sources.build(), std::vector<std::string>());
    // The accepted words must also arrive in the generated code, not merely pass the check.
    EXPECT_NE(sources.generated("archives.cpp").find("Change::remove"), std::string::npos);
    sources.write("panels/ZZJB.yaml", panel + "all}\noptions: {from: [date, Dal]}\n");
    const auto refusals = sources.build();
    ASSERT_FALSE(refusals.empty());
    EXPECT_NE(refusals[0].find("'all' is no change"), std::string::npos) << refusals[0];
}

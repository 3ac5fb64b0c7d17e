/*
 * Checks which windows are told that they are active, how quick close commands meet the windows,
 * and in which order a tree of members hears a message. The first two tests open members 2 to 4 as
 * documents or palettes and put a question in front of them. The third calls MBExec directly on a
 * small tree of its own, with a procedure that writes down who was asked.
 */
#include "card.h"

using Lines = std::vector<std::string>;

// Documents, a palette and a question: who hears that he is active, step by step.
class Layers : public CardTest {
protected:
    static void open(int member, const char* title, std::uint32_t layer = 0)
    {
        // Windows are 200 wide and start 300 apart (40, 340, 640), so none covers another and a
        // click reaches the one that is meant.
        const int left = 40 + 300 * (member - 2);
        forms::WindowData data {
            .place = {60, left, 160, left + 200}, .flags = 1 | layer, .procedure = 0, .title = title};
        MBExec(member, MBMessage::open, 1, reinterpret_cast<std::intptr_t>(&data));
    }
};

TEST_F(Layers, only_the_front_document_its_palettes_or_a_question_are_active)
{
    // Static, so that the steps below can use it without capturing it; one step opens the question
    // and a later one disposes of it.
    static WMRecord* question;
    const auto click = [](int member) {
        return [member] { platform::play_click(*MBMemberPtr(member)->window, {10, 10}, 1); };
    };
    const struct {
        const char* what;
        Step step;
        Lines expected;
    } steps[] = {
        {"a document opens", [] { open(2, "A"); }, {"A on"}},
        {"another one", [] { open(3, "B"); }, {"A off", "B on"}},
        {"a click behind", click(2), {"B off", "A on"}},
        {"a palette joins", [] { open(4, "P", window_data_flag::palette); }, {"P on"}},
        {"a click on the palette", click(4), {}},
        {"a question",
            [] {
                question = open_modal({.place = {300, 300, 400, 500}, .title = "Q"}, procedure, 0);
            },
            {"A off", "P off", "Q on"}},
        {"a click beside it", click(3), {}},
        {"its end", [] { WMDisposeWindow(nullptr, question); }, {"A on", "P on"}},
        {"the front document closes", [] { MBExec(2, MBMessage::close); }, {"B on"}},
        {"the palette closes", [] { MBExec(4, MBMessage::close); }, {}},
    };
    for (const auto& s : steps) {
        heard.clear();
        play({s.step});
        // Gives the loop one more round, so that activations that follow the step are counted with
        // it and not with the next case.
        play({});
        EXPECT_EQ(heard, s.expected) << s.what;
    }
    EXPECT_EQ(TopDocument(), MBMemberPtr(3)->window);
}

TEST_F(Layers, each_ctrl_w_closes_a_window_however_quickly_they_come)
{
    // Both presses come in one step, with no turn of the loop between them, so the second must not
    // be spent on the window that the first is already closing.
    const Step twice = [] {
        for (int i = 0; i < 2; ++i)
            platform::play_key(platform::Key::character, "w", platform::modifier::command);
    };
    play({[] { open(2, "A"); }, [] { open(3, "B"); }, [] { open(4, "C"); }, twice});
    EXPECT_TRUE(MBMemberPtr(2)->window && !MBMemberPtr(3)->window && !MBMemberPtr(4)->window) << screen();

    static WMRecord* question;
    question = nullptr;
    // Only A is left for two presses. The spare one must not fall on the A that is opened
    // afterwards.
    play({twice, [] { open(2, "A"); },
        [] {
            type("w", platform::modifier::command)();
            // Opened in the same step as the press, before the loop has turned, so the question is
            // in front by the time the close would be carried out.
            question = open_modal({.place = {300, 300, 400, 500}, .flags = 1, .title = "Q"}, procedure, 0);
        }});
    EXPECT_EQ(platform::windows().size(), 2u) << "a question that came meanwhile stays, and all behind it";
    WMDisposeWindow(nullptr, question);
}

TEST_F(Layers, members_hear_in_order_and_end_the_way)
{
    static Lines order;
    static int stops_at;
    // MBProc takes a lambda without captures, hence the static variables. Bit 0 of the answer ends
    // the walk; 0x10000000 leaves it clear, so the walk goes on.
    static constexpr MBProc note = [](int member, MBMessage, std::intptr_t, std::intptr_t) -> std::int32_t {
        order.push_back(std::to_string(member));
        return member == stops_at ? 1 : 0x10000000;
    };
    static constexpr MBProc procedures[] = {note};
    ASSERT_GE(MBInit({procedures, {}}), 0);
    // The second number is the parent: 2 and 4 hang from 1, and 3 from 2. Hence init goes 1 2 3 4,
    // parents first, and close 3 2 4 1, children first, while select reaches the addressed member
    // alone.
    const std::vector<forms::Member> tree {{1, 0, id("APPL"), 0, 0}, {2, 1, id("DESK"), 0, 0},
        {3, 2, id("DBCF"), 0, 0}, {4, 1, id("STAM"), 0, 0}};
    keep(id("MEMB"), 2, std::span<const forms::Member>(tree));
    ASSERT_GE(MBLoadMembers(2), 0);
    EXPECT_LT(MBLoadMembers(99), 0) << "the tree stays";
    const struct {
        MBMessage message;
        int stops_at;
        Lines expected;
    } cases[] = {
        {MBMessage::init, 0, {"1", "2", "3", "4"}},
        {MBMessage::close, 0, {"3", "2", "4", "1"}},
        {MBMessage::close, 3, {"3"}},
        {MBMessage::select, 0, {"1"}},
    };
    for (const auto& c : cases) {
        order.clear();
        // Members are numbered from 1, so 0 stops nowhere.
        stops_at = c.stops_at;
        EXPECT_EQ(MBExec(1, c.message) & 1, c.stops_at ? 1 : 0);
        EXPECT_EQ(order, c.expected);
    }
    // The last letter's byte is cleared to leave room for the number that MBNewMember puts there,
    // 1 and then 2.
    const Code named = id("DOC ") & ~0xFFu;
    const Result first = MBNewMember(1, named, 0);
    const Result second = MBNewMember(1, named, 0);
    EXPECT_EQ(MBMemberPtr(first)->id, named | 1);
    EXPECT_EQ(MBMemberPtr(second)->id, named | 2);
    EXPECT_TRUE(MBRemoveMember(first));
    // The number of a removed member can still be looked up, and its id reads 0.
    EXPECT_EQ(MBMemberPtr(first)->id, 0u);
}

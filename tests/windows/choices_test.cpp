/*
 * Checks the two controls that offer a list, a pop-up with a submenu and a combo with a text of
 * its own. SetUp builds on the card's program but replaces its procedure and opens the member with
 * another descriptor. Both larger tests run a table of cases on one open window, each case going
 * on from the state the last one left, so cases cannot be reordered or dropped alone. After each
 * case the control's state is compared with what the window shows or the user data holds.
 */
#include "card.h"

using platform::Key;
using Lines = std::vector<std::string>;

// A pop-up with a submenu, and a combo that takes other texts too.
class Choices : public CardTest {
protected:
    // Writes down only the number that comes with an action, so heard lists the choices the
    // program was told about.
    static std::int32_t note(Window*, WMRecord*, Code, WMMessage message, std::intptr_t, std::intptr_t data)
    {
        if (message == WMMessage::action)
            heard.push_back(std::to_string(data));
        return 0;
    }

    void SetUp() override
    {
        CardTest::SetUp();
        FMInit({.list = [](Code) { return Lines {"Bonifico", "Contanti", "Ricevuta"}; }});
        using card::object;
        keep(id("MENU"), 50,
            forms::StoredMenu {
                .items = {{.title = "Tutti"}, {.title = "Zone", .submenu = 51}, {.title = "Nessuno"}}});
        keep(id("MENU"), 51, forms::StoredMenu {.items = {{.title = "Nord"}, {.title = "Sud"}}});
        forms::WindowDescriptor window;
        // Each control keeps its choice in four bytes of the window's user data, the pop-up at 0
        // and the combo at 4.
        window.user_data_length = 8;
        window.objects = {object(id("ZONE"), forms::ObjectType::popup, {20, 20, 43, 200},
                              forms::PopupData {.menu = 50, .user_data = 0, .action = forms::Action::tell}),
            object(id("PAGA"), forms::ObjectType::combo, {60, 20, 83, 360},
                forms::ComboData {.place = {0, 0, 0, 180},
                    .title = "Pagamento",
                    .list = id("CNPG"),
                    .user_data = 4,
                    .edit_length = 12})};
        keep(id("WMDE"), 32, window);
        // The second MBInit puts note where the card's procedure was, so procedure 0 in the window
        // data below now means note.
        static constexpr WMExecProc procedures[] = {note};
        ASSERT_GE(MBInit({{}, procedures}), 0);
        ASSERT_GE(MBLoadMembers(1), 0);
        forms::WindowData data {
            .place = {60, 40, 360, 440}, .flags = 1, .descriptor = 32, .procedure = 0, .title = "Scelte"};
        MBExec(card::member, MBMessage::open, 1, reinterpret_cast<std::intptr_t>(&data));
        play({});
        heard.clear();
    }

    static CMBState& choices(Code object) { return *object_choices(MBMemberPtr(card::member)->wm, object); }
    static Step edit(WProcMessage command)
    {
        // The front window is looked up when the step runs, not when the table of cases is built.
        return [=] { WProcCall(platform::front_window(), command, 0, 0); };
    }
    static Step enable(bool on)
    {
        return
            [=] { WMSendMsg(nullptr, MBMemberPtr(card::member)->wm, id("ZONE"), WMMessage::enable, 0, on); };
    }
    // Of the open list: greyed lines in brackets, checked ones with a star.
    static std::string lines()
    {
        std::string text;
        // A closed list has no rows, so the result is then empty. A check comes after the row it
        // belongs to, which puts the star behind that text.
        for (const platform::Shown& thing : platform::front_window()->shown()) {
            if (thing.kind == platform::Shown::Kind::row)
                text += (text.empty() ? "" : " ") + (thing.enabled ? thing.value : '(' + thing.value + ')');
            if (thing.kind == platform::Shown::Kind::check)
                text += '*';
        }
        return text;
    }
};

TEST_F(Choices, of_a_popup_change_while_the_program_runs)
{
    CMBState& popup = choices(id("ZONE"));
    const Lines more {"Estero", "Città"};
    // Choices are numbered through the main menu first and then the submenu, not as the lines
    // appear: Tutti 1, Zone 2, Nessuno 3, Nord 4, Sud 5. Two items added after the first make Sud
    // 7.
    const struct {
        const char* what;
        std::vector<Step> steps;
        const char* lines;
        int choice;
    } cases[] = {
        {"opened", {type(" ")}, "Tutti Zone Nessuno", 1},
        {"into the submenu", {key(Key::down), key(Key::right)}, "Tutti Zone Nord Sud Nessuno", 1},
        {"a letter and Return", {type("s"), key(Key::enter)}, "", 5},
        {"items are added before it", {[&] { PUAddItems(popup, 1, more); }}, "", 7},
        {"opened where the choice is", {type(" ")}, "Tutti Estero Città Zone Nord Sud Nessuno", 7},
        {"one is off", {[&] { PUHilite(popup, 2, false); }}, "Tutti (Estero) Città Zone Nord Sud Nessuno", 7},
        {"one is marked", {[&] { PUCheckItem(popup, 3, true); }},
            "Tutti (Estero) Città* Zone Nord Sud Nessuno", 7},
        {"a click folds the submenu", {click("Zone")}, "Tutti (Estero) Città* Zone Nessuno", 7},
        {"a click on what is off", {click("Estero")}, "Tutti (Estero) Città* Zone Nessuno", 7},
        {"a click chooses", {click("Città")}, "", 3},
        {"the arrow passes what is off", {key(Key::up)}, "", 1},
        {"all of it is off", {enable(false), type("n"), click("Tutti")}, "", 1},
        {"and on again", {enable(true), click("Tutti")}, "Tutti (Estero) Città* Zone Nessuno", 1},
    };
    for (const auto& c : cases) {
        play(c.steps);
        EXPECT_EQ(lines(), c.lines) << c.what;
        EXPECT_EQ(popup.choice, c.choice) << c.what;
        EXPECT_EQ(user_data(MBMemberPtr(card::member)->wm)[0], static_cast<std::byte>(c.choice)) << c.what;
    }
    // Only choices made by the user are told. The change from 5 to 7 by added items is missing,
    // and so are the letter and the click on the disabled pop-up.
    EXPECT_EQ(heard, (Lines {"5", "3", "1"}));
    // Search passes over case and accent but wants the whole title: "Citt" finds nothing and gives
    // 0.
    EXPECT_EQ(PUGetOrSearch(popup, "CITTA"), 3);
    EXPECT_EQ(PUGetOrSearch(popup, "Citt"), 0);
}

TEST_F(Choices, by_letters_are_followed_before_a_command_or_another_window)
{
    const forms::StoredMenu menu {id("COMP"), "&Modifica", {{id("NEWC"), "Nuovo", "Ctrl+N", 0}}};
    keep(id("MENU"), 7, menu);
    const std::int32_t menus[] = {7};
    ASSERT_GE(DMNewMBar(menus), 0);
    DMDisplayMenuBar();
    // type makes a step, and the second pair of brackets runs it at once. Both keys are thus
    // queued together, and the choice of Nessuno, 3, must still be told before the command.
    play({[] {
        type("n")();
        type("n", platform::modifier::command)();
    }});
    EXPECT_EQ(heard, (Lines {"3", "menu NEWC"}));

    static Window* other;
    play({[] {
              // This window gets the card's procedure, not note, so that its activation is heard
              // as "Altra on".
              WPU_NewWindow({.place = {60, 500, 160, 700}, .title = "Altra"}, procedure, 0);
          },
        [] {
            other = platform::front_window();
            platform::play_click(*MBMemberPtr(card::member)->window, {50, -15}, 1);
        }});
    heard.clear();
    play({[] {
        type("t")();
        platform::post([] { platform::play_click(*other, {50, 50}, 1); });  // once the letter has arrived
    }});
    EXPECT_EQ(heard, (Lines {"1", "Altra on"}));
}

TEST_F(Choices, of_an_editable_combo_can_be_typed)
{
    const Window& window = *platform::front_window();
    CMBState& combo = choices(id("PAGA"));
    play({key(Key::tab)});
    const struct {
        const char* what;
        std::vector<Step> steps;
        const char* text;
        int choice;
        bool refused = false;
    } cases[] = {
        {"no more than its length", {type("Assegno circolare")}, "Assegno circ", 0},
        {"a line takes its place", {key(Key::down), key(Key::down), key(Key::enter)}, "Contanti", 2},
        {"typed after a click behind it", {click("Pagamento"), type("!")}, "Contanti!", 2},
        {"given by the program", {[&] { CMBSet(combo, "Misto"); }}, "Misto", 2},
        {"typed over it", {key(Key::home), key(Key::end, platform::modifier::shift), type("Rid")}, "Rid", 2},
        {"the same line again", {key(Key::down), key(Key::enter)}, "Contanti", 2},
        {"a letter that can't be stored",
            {[] { platform::set_clipboard_text("я"); }, edit(WProcMessage::paste)}, "Contanti", 2, true},
        {"cut", {edit(WProcMessage::cut)}, "", 2},
        {"pasted twice", {edit(WProcMessage::paste), type("/"), edit(WProcMessage::paste)}, "Contanti/Con",
            2},
        {"as it was when the box was entered",
            {key(Key::tab), key(Key::tab), type("x"), edit(WProcMessage::undo)}, "Contanti/Con", 2},
    };
    for (const auto& c : cases) {
        play(c.steps);
        EXPECT_EQ(CMBGet(combo), c.text) << c.what;
        EXPECT_EQ(combo.choice, c.choice) << c.what;
        EXPECT_EQ(find(window, "Pagamento")->value, c.text) << c.what;
        EXPECT_EQ(find(window, "я non ammesso") != nullptr, c.refused) << c.what;
    }
    EXPECT_EQ(load_little<std::int32_t>(&user_data(MBMemberPtr(card::member)->wm)[4]), 2);
}

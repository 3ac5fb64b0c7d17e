/*
 * Opens a question window from a stored resource and checks that keys, Alt letters and the mouse
 * lead to the right answer. The fixture stores the description, ask opens the window and plays the
 * steps, and answer_question carries the result out when a button is pressed. The ticked options
 * travel through the first four bytes of the window's user data.
 */
#include "small_program.h"

using platform::Key;
using Lines = std::vector<std::string>;

namespace {

constexpr int question = 10;
constexpr int plain = 11;

forms::WindowObject buttons(Code name, std::vector<forms::Button> group, forms::ButtonKind kind, Rect place)
{
    return {.id = name,
        .type = forms::ObjectType::buttons,
        .flags = forms::object_flag::takes_keys,
        .place = place,
        .data = forms::ButtonsData {
            .kind = kind, .buttons = std::move(group), .action = forms::Action::tell, .values = 0}};
}

// A box with a text, two options and two buttons.
forms::WindowDescriptor question_window()
{
    forms::WindowDescriptor window;
    window.user_data_length = 16;
    window.objects
        = {{.id = id("MESG"),
               .type = forms::ObjectType::text,
               .place = {20, 20, 40, 380},
               .data = forms::TextData {.text = "Eliminare il cliente?", .role = forms::TextRole::value}},
            buttons(id("OPTS"),
                {{.place = {0, 0, 20, 150}, .title = "Anche le &note"},
                    {.place = {0, 160, 20, 340}, .title = "Subito"}},
                forms::ButtonKind::check, {50, 20, 70, 380}),
            buttons(id("buts"),
                {{.place = {0, 0, 28, 100},
                     .title = "&Sì",
                     .key = forms::button_key::enter,
                     .look = forms::ButtonLook::primary},
                    {.place = {0, 110, 28, 210}, .title = "Annulla", .key = forms::button_key::escape}},
                forms::ButtonKind::push, {90, 20, 118, 380})};
    // The helper lets each group keep its value at offset 0 of the user data. The push buttons
    // must not, or pressing one could overwrite the ticks of the options there.
    std::get<forms::ButtonsData>(window.objects[2].data).values = forms::no_user_data;
    return window;
}

std::int32_t answer_question(
    Window*, WMRecord* record, Code object, WMMessage message, std::intptr_t, std::intptr_t data)
{
    // The owner of the record is the address of the options variable in ask, so the ticks are
    // copied out before the window closes. Button 2 answers -1 and button 1 answers 1.
    if (message == WMMessage::action && object == id("buts")) {
        *reinterpret_cast<std::int32_t*>(record_owner(record))
            = load_little<std::int32_t>(user_data(record).data());
        set_close_request(record, data == 2 ? -1 : static_cast<std::int32_t>(data));
    }
    return 0;
}

}

class Windows : public SmallProgram {
protected:
    void SetUp() override
    {
        SmallProgram::SetUp();
        keep(id("WMDE"), question, question_window());
    }

    // The answer, and which options were ticked.
    std::pair<int, int> ask(std::initializer_list<Step> steps)
    {
        std::int32_t options = -1;
        int answer = 0;
        // The first step posts the modal window, and the steps of the caller then play on it.
        std::vector<Step> todo {[&] {
            platform::post([&] {
                answer = run_modal(open_modal({.place = {}, .descriptor = question, .title = "Clienti"},
                    answer_question, reinterpret_cast<std::intptr_t>(&options)));
            });
        }};
        todo.insert(todo.end(), steps);
        play(todo);
        return {answer, options};
    }
};

TEST_F(Windows, a_question_is_answered_from_the_keyboard)
{
    using platform::modifier::option;
    // The second number adds 1 for the first option and 2 for the second, so ticking both gives 3.
    // Shift-Tab from the first option wraps round to Annulla, where Space gives -1.
    const struct {
        const char* what;
        std::initializer_list<Step> steps;
        std::pair<int, int> expected;
    } cases[] = {
        {"Return presses the filled button", {key(Key::enter)}, {1, 0}},
        {"Escape cancels", {key(Key::escape)}, {-1, 0}},
        {"Space ticks, Tab goes on", {type(" "), key(Key::tab), type(" "), key(Key::enter)}, {1, 3}},
        {"back through all objects", {key(Key::back_tab), type(" ")}, {-1, 0}},
        {"Alt letters", {type("n", option), type("s", option)}, {1, 1}},
        {"the mouse", {click("Subito"), click("Sì")}, {1, 2}},
    };
    for (const auto& c : cases)
        EXPECT_EQ(ask(c.steps), c.expected) << c.what;
}

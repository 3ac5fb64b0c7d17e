// A card with a form and its buttons, and the member that opens it.
#pragma once

#include "small_program.h"

namespace card {

// Row number of the card in the member list that SetUp stores.
inline constexpr int member = 2;
// One number serves three kinds of resource, FORM, WMDE and WCDA, and open_card passes it along
// with the open message.
inline constexpr int window = 20;
inline constexpr std::int32_t refused = -2015;

// An item gives its length and then its offset: the code fills bytes 0 to 3 and the name 4 to 23,
// hence the record length of 24. A further field starts at 24 and must raise that length.
inline forms::Form form()
{
    forms::Form form;
    form.items = {{id("CODE"), item_type::text, 4, 0, 1}, {id("NAME"), item_type::text, 20, 4, 1}};
    form.display = {4, 20};
    form.fields.resize(2);
    form.fields[0] = {.label = "Codice", .column = 10, .edit_length = 4, .width = 4};
    form.fields[1] = {.label = "Nome", .column = 10, .line = 1, .edit_length = 20, .width = 20};
    form.flags = forms::form_flag::ends_at_last | forms::form_flag::selects_all;
    form.record_length = 24;
    return form;
}

inline forms::WindowObject object(Code name, forms::ObjectType type, Rect place, auto data, int father = -1)
{
    return {.id = name,
        .type = type,
        .flags = type == forms::ObjectType::subpane ? std::uint16_t {0} : forms::object_flag::takes_keys,
        .father = father,
        .place = place,
        .data = std::move(data)};
}

inline forms::WindowObject form_object(Code name, Rect place)
{
    return object(name, forms::ObjectType::form, place, forms::FormData {.form = window});
}

// Two forms and two buttons that follow the window's lower edge.
inline forms::WindowDescriptor descriptor()
{
    // A button's place in this list is the number that procedure gets as data: 1 saves and 2 asks
    // for the close, so their order matters.
    forms::ButtonsData buttons {
        .buttons = {{.place = {0, 0, 28, 100}, .title = "&Registra", .key = 'S' | 0x100},
            {.place = {0, 110, 28, 210}, .title = "Annulla", .key = forms::button_key::escape}},
        .action = forms::Action::tell};
    // Places run top, left, bottom, right, and negative numbers count from the lower or right
    // edge: in a window 300 high, -40 puts the top of the buttons at 260.
    return {
        .objects = {form_object(id("FM01"), {20, 20, 100, -20}), form_object(id("FM02"), {120, 20, 200, -20}),
            object(id("buts"), forms::ObjectType::buttons, {-40, 20, -12, -20}, std::move(buttons))},
        .smallest = {300, 260}};
}

}

// Runs a small program with one card whose procedure turns window messages into lines in heard and
// a record image in saved. Tests steer it through judge and refuses_to_close.
class CardTest : public SmallProgram {
protected:
    using SmallProgram::SmallProgram;

    static inline std::string saved;
    static inline std::int32_t refuses_to_close = 0;
    static inline int ended_by_timer = 0;  // a timer that ends when any has its turn

    static std::int32_t procedure(Window* window, WMRecord* record, Code object, WMMessage message,
        std::intptr_t parameter, std::intptr_t data)
    {
        if (message == WMMessage::open_layout)
            WMSetField(record, id("FM01"), [](FMDesc&, Code field, int phase, std::span<std::byte> value) {
                // judge is looked up at each call, so a test can replace it after SetUp. Only FM01
                // gets this check; a code in FM02 is not judged.
                return phase > 0 && field == id("CODE") ? judge(value) : 0;
            });
        if (message == WMMessage::may_close)
            return refuses_to_close;
        if (message == WMMessage::activate)
            heard.push_back(window->title() + (parameter ? " on" : " off"));
        if (message == WMMessage::timer) {
            heard.push_back("timer " + std::to_string(parameter));
            MDKillTimer(ended_by_timer);
        }
        // A positive result from WMGetWindow leaves saved as it was, so a test can tell a save
        // that was held back.
        if (message == WMMessage::action && data == 1 && WMGetWindow(window, record) <= 0) {
            const auto bytes = FMKt2Image(*object_form(record, id("FM01"))).data;
            saved.assign(reinterpret_cast<const char*>(bytes.data()), bytes.size());
        }
        if (message == WMMessage::action && data == 2 && object == id("buts"))
            set_close_request(record, -1);
        return 0;
    }

    // What the archive's rules say to a code; a test may ask more there.
    static inline std::function<std::int32_t(std::span<std::byte>)> judge;

    // The static members outlive a test, so what the last one left in them is reset here before
    // the card can open.
    void SetUp() override
    {
        SmallProgram::SetUp();
        saved.clear();
        refuses_to_close = 0;
        judge = [](std::span<std::byte> value) { return value[0] == std::byte {'X'} ? card::refused : 0; };
        FMInit({.alert = nullptr,
            .reason = [](std::int32_t) { return std::string("Codice non ammesso"); },
            .command = nullptr,
            .list = nullptr});
        keep(id("FORM"), card::window, card::form());
        keep(id("WMDE"), card::window, card::descriptor());
        // The window data names the descriptor, and the descriptor's forms name the form.
        // Procedure 0 is the first entry of the table given to MBInit.
        keep(id("WCDA"), card::window,
            forms::WindowData {.place = {60, 40, 360, 540},
                .flags = platform::window_flag::closable | platform::window_flag::resizable,
                .descriptor = card::window,
                .procedure = 0,
                .title = "Scheda"});
        const std::vector<forms::Member> members {{1, 0, id("APPL"), -1, 0},
            {card::member, 1, id("CARD"), -1, 2}, {3, 1, id("LIST"), -1, 2}, {4, 1, id("TOOL"), -1, 2}};
        keep(id("MEMB"), 1, std::span<const forms::Member>(members));
        static constexpr WMExecProc procedures[] = {procedure};
        ASSERT_GE(MBInit({{}, procedures}), 0);
        ASSERT_GE(MBLoadMembers(1), 0);
    }

    static void open_card() { MBExec(card::member, MBMessage::open, 0, card::window); }
    // Needs an open card. Trailing blanks are cut: "AB  " gives "AB", and a field of blanks gives
    // an empty text because npos + 1 is 0.
    static std::string text_of(Code form, int field)
    {
        const FormHandle found = object_form(MBMemberPtr(card::member)->wm, form);
        const auto bytes = field_bytes(FMKt2Image(*found), static_cast<Code>(field));
        const std::string text(reinterpret_cast<const char*>(bytes.data()), bytes.size());
        return text.substr(0, text.find_last_not_of(' ') + 1);
    }
};

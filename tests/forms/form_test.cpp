/*
 * Drives forms the way a person and a program do together: simulated keys, mouse events and pastes
 * go in through the FM calls, and the tests then look at the record bytes, the painted items, the
 * active field and the alerts. The fixture opens a window and a card of six fields, whose rules
 * refuse a value when the phase they are called with equals refused_phase. Typing starts with
 * FMAccept, which takes the number before the wanted field, and ends with FMEndaccept, where 0
 * takes the last value and -1 gives it up. A few tests work on EDFField alone, without a form.
 * Procedures set for the whole program are put back at the end of the test that sets them.
 */
#include "kt4/forms/form.h"

#include "kt4/base/check.h"
#include "kt4/base/fixed.h"
#include "kt4/base/text.h"
#include "kt4/forms/form_layout.h"
#include "kt4/forms/form_meaning.h"
#include "kt4/forms/form_rows.h"
#include "tests/platform/desk_fixture.h"

using namespace forms;
using platform::Key;

namespace {

// What the rules return to refuse. It also reaches the alert callback, whose answer decides
// whether the refusal holds.
constexpr std::int32_t wrong_name = -2000;
constexpr std::int32_t locked_by_another = 2021;

// Shared state is read when a rule or an alert runs, not when the form is opened, so a test may
// change refused_phase, refusal or answer halfway through. A test that needs another card or other
// rules assigns a new form to the same member.
class FormTest : public DeskTest {
protected:
    // Field numbers count from 1 in the order in which card() adds the fields, so the vector index
    // is the number less one. The rules get the same number as their phase when the field is left:
    // refused_phase = name refuses Nome.
    enum Number { name = 1, amount, day, kind, note, key };

    void SetUp() override
    {
        DeskTest::SetUp();
        FormCallbacks callbacks;
        callbacks.alert = [this](FMDesc&, std::int32_t code) {
            alerts.push_back(code);
            return answer;
        };
        // The same four entries serve whatever list is asked for. Their order matters to the
        // tests: a typed p finds Privato, the first of two entries with that letter, and pa or a
        // second p is needed for Parrocchia.
        callbacks.list = [](Code) {
            return std::vector<std::string> {"Azienda", "Ente", "Privato", "Parrocchia"};
        };
        FMInit(std::move(callbacks));
        window = open({0, 0, 400, 600});
        form = open_form(card());
    }
    void TearDown() override
    {
        // The form was opened on this window, so it goes first. The callbacks hold a pointer to
        // this fixture and are emptied before it ends.
        form.reset();
        window.reset();
        FMInit({});
        DeskTest::TearDown();
    }

    // Adds one field to the three parallel lists: items says where the value lies in the record,
    // display how it is written out, fields where it stands on the form. They must stay in step,
    // since one field number serves all of them.
    static void add(Form& form, const char* label, std::uint16_t type, int length, int width,
        std::uint16_t check, Kt2DisplayItem shown, std::uint16_t flags = 0)
    {
        const auto number = static_cast<Code>(form.items.size());
        // The offset is the record length so far, so it must be read before the length grows. For
        // card() the offsets come to 0, 10, 18, 20, 22 and 27, and the record to 35 bytes.
        form.items.push_back({id("FLD1") + number, type, static_cast<std::uint16_t>(length),
            static_cast<std::uint16_t>(form.record_length), 1});
        form.record_length += length;
        // The width shares one number with the display flags, so it must stay small enough not to
        // run into their bits.
        form.display.push_back(static_cast<Kt2DisplayItem>(width) | shown);
        FormField field;
        field.label = label;
        field.column = 12;
        // Each field gets a line of its own, the first being 0. The clicks in the tests count on
        // this: line n is hit at 26 * n + 10.
        field.line = static_cast<int>(number);
        field.edit_length = field.width = width;
        field.check = check;
        field.flags = flags;
        form.fields.push_back(field);
    }

    // One field of each kind that behaves differently under the keyboard: plain text, amount,
    // date, choice from a list, capitals and masked text. A test that needs another flag changes
    // its own copy before opening it.
    static Form card()
    {
        Form form;
        // The shift binds tighter than the bars, so this is two flags and a count of two decimals:
        // 12 is shown as 12,00.
        const Kt2DisplayItem money = display::right | display::separators | 2u << display::decimals_shift;
        add(form, "Nome", item_type::text, 10, 10, 0, 0);
        add(form, "Importo", item_type::fixed, 8, 14, 0x0303, money);
        add(form, "Data", item_type::date, 2, 10, 0x0502, display::separators | display::long_form);
        add(form, "Tipo", item_type::raw, 2, 12, 0, 0, field_flag::combo);
        add(form, "Nota", item_type::text, 5, 5, 0, 0, field_flag::capitals);
        add(form, "Chiave", item_type::text, 8, 8, 0, 0, field_flag::masked);
        // Entering a field selects its text, so the first letter typed replaces the old value.
        // Many tests enter a filled field again and rely on this.
        form.flags = form_flag::selects_all;
        return form;
    }

    // The rules compare the phase with refused_phase at the time of the call and return 0 to let a
    // value pass. With 99, as the member starts, nothing is refused.
    FormHandle open_form(const Form& definition)
    {
        return FMOpen(
            *window, definition, {0, 0, 400, 600}, [this](FMDesc&, Code, int phase, std::span<std::byte>) {
                return phase == refused_phase ? refusal : 0;
            });
    }

    static platform::Event key_event(Key pressed, std::string_view text = "", unsigned modifiers = 0)
    {
        platform::Event event;
        event.kind = platform::EventKind::key;
        event.key = pressed;
        event.text = text;
        // A letter is given for a text of exactly one byte, in its capital form. Named keys and
        // longer texts carry 0.
        event.letter = text.size() == 1 ? static_cast<char32_t>(kt2toupper(text[0])) : 0;
        event.modifiers = modifiers;
        return event;
    }
    FormKeyAnswer press(Key pressed, unsigned modifiers = 0)
    {
        return FMKey(*form, key_event(pressed, "", modifiers));
    }
    // Sends one key event per byte, as a keyboard would, so that field lengths, list searches and
    // commands are tried at each letter. Text with accents has to come in through paste().
    void write(std::string_view letters)
    {
        for (const char letter : letters)
            FMKey(*form, key_event(Key::character, {&letter, 1}));
    }
    void paste(std::string_view text)
    {
        platform::set_clipboard_text(text);
        FMEdit(*form, 103);
    }

    void paint()
    {
        window->draw({0, 0, 400, 600}, [this](platform::Painter& painter) { FMPaint(*form, painter); });
    }
    // Paints first, because what the window lists is what was last drawn. Tabs and other things
    // with the same label are passed over. If the field is not in sight the test fails, but goes
    // on with an empty item.
    platform::Shown shown(const std::string& label)
    {
        paint();
        for (const platform::Shown& thing : window->shown())
            if (thing.kind == platform::Shown::Kind::field && thing.label == label)
                return thing;
        ADD_FAILURE() << "no field " << label;
        return {};
    }
    // Counts over everything drawn, so a second caret left behind in another field is found as
    // well.
    int fields_with_caret()
    {
        paint();
        return static_cast<int>(std::ranges::count_if(window->shown(), &platform::Shown::focused));
    }
    // A copy, not the span: the tests keep it as the state before some input, while the form goes
    // on writing to its own bytes.
    std::vector<std::byte> record()
    {
        const std::span<std::byte> data = FMKt2Image(*form).data;
        return {data.begin(), data.end()};
    }
    // Reads the record, not the screen, so it tells whether a typed text was really stored. The
    // padding at the end is cut off, and an empty field gives an empty string.
    std::string text_of(Code field)
    {
        const std::span<std::byte> value = field_bytes(FMKt2Image(*form), field);
        return std::string(trim_end({reinterpret_cast<const char*>(value.data()), value.size()}));
    }

    // Declared before the form, so that it is also destroyed after it.
    std::unique_ptr<platform::Window> window;
    FormHandle form;
    std::vector<std::int32_t> alerts;
    std::int32_t answer = 1;  // of the alerts: the caret stays
    // A field number, or form_phase::accept_ends to refuse the form as a whole.
    int refused_phase = 99;
    std::int32_t refusal = wrong_name;
};

}

TEST_F(FormTest, a_card_is_filled_with_the_keyboard_alone)
{
    EXPECT_EQ(FMAccept(*form, -1), 0);
    write("Rossi");
    press(Key::tab);
    // The point groups thousands and the comma begins the decimals; the second decimal is filled
    // up, giving 1.234,50.
    write("1.234,5");
    press(Key::enter);
    write("1/2/26");
    press(Key::tab);
    write("p");
    press(Key::tab);
    // Two letters more than the field has room for. They are dropped, the others become capitals,
    // and FMEndaccept still returns 0.
    write("abcdefg");
    press(Key::tab);
    EXPECT_EQ(FMEndaccept(*form, 0), 0);

    EXPECT_EQ(shown("Nome").value, "Rossi");
    EXPECT_EQ(shown("Importo").value, "1.234,50");
    EXPECT_EQ(shown("Data").value, "01/02/2026");
    EXPECT_EQ(shown("Tipo").value, "Privato");
    EXPECT_EQ(shown("Nota").value, "ABCDE");
    EXPECT_TRUE(FMModified(*form));
    EXPECT_EQ(fields_with_caret(), 0);
    EXPECT_TRUE(alerts.empty());
}

// Draws only the places that the form has reported as changed, then draws everything, and compares
// the two pictures. A change that the form forgets to report leaves old pixels in the first one.
TEST_F(FormTest, painting_what_changed_gives_the_picture_of_painting_all)
{
    Rect changed;
    // The first place replaces the empty rectangle instead of being joined to it; later ones widen
    // it until the next drawing.
    FMSetRedraw(*form, [&](const Rect& place) { changed = changed.empty() ? place : changed.both(place); });
    const auto expect_whole = [&](const char* after) {
        // The rectangle is emptied as it is handed over, so the next step begins with nothing
        // reported and cannot lean on this one.
        window->draw(std::exchange(changed, {}), [&](platform::Painter& p) { FMPaint(*form, p); });
        const std::string part = picture();
        paint();
        EXPECT_TRUE(picture() == part) << after;
    };
    paint();
    EXPECT_EQ(FMAccept(*form, -1), 0);
    for (const char* text : {"Rossi", "12", "1/2/26", "p"}) {
        write(text);
        expect_whole(text);
        press(Key::tab);
        expect_whole("Tab");
    }
    FormCallbacks callbacks;
    callbacks.reason = [](std::int32_t) { return "Importo non valido"; };
    // These callbacks have no alert, so the refusal of 1,2,3 has to appear as words in the form,
    // and the place of those words must be reported too.
    FMInit(std::move(callbacks));
    FMGoToField(*form, amount, true);
    write("1,2,3");
    press(Key::tab);
    expect_whole("a refusal in words");
    EXPECT_EQ(FMStringToField(*form, "7"), 1);
    expect_whole("the program's own text");
}

TEST_F(FormTest, a_rule_may_take_the_caret_to_another_form)
{
    for (const Key leaving : {Key::tab, Key::enter}) {
        // Which then ends the typing here, as its window does.
        form = FMOpen(
            *window, card(), {0, 0, 400, 600}, [](FMDesc& own, Code, int phase, std::span<std::byte>) {
                return phase == name ? FMEndaccept(own, 1) : 0;
            });
        ASSERT_EQ(FMAccept(*form, -1), 0);
        write("Rossi");
        press(leaving);
        EXPECT_EQ(FMActiveField(*form), 0);
        EXPECT_EQ(fields_with_caret(), 0);
        EXPECT_EQ(shown("Nome").value, "Rossi");
    }
}

// What refuses the value, and what the person does then: the record never holds it, and one field has the
// caret.
TEST_F(FormTest, a_refused_value_stays_out_of_the_record)
{
    struct Case {
        const char* refused_by;
        int field;
        const char* typed;
        int phase;
    };
    // The first two are refused before any rule is needed, so their phase is 99: two commas make
    // no number, and 31 February is no date. The third is a good text that the rules turn down.
    const Case cases[] = {
        {"syntax", amount, "1,2,3", 99},
        {"conversion", day, "310226", 99},
        {"rules", name, "Bianchi", name},
    };
    // The last name only counts the others. Three refusals with six ways to go on make eighteen
    // runs, each with a form of its own.
    enum Then { correct, cancel, hide, go_to, click, save, ends };
    for (const Case& c : cases) {
        for (int then = correct; then < ends; ++then) {
            SCOPED_TRACE(std::string(c.refused_by) + ", then " + std::to_string(then));
            form = open_form(card());
            const auto before = record();
            refused_phase = c.phase;
            ASSERT_EQ(FMAccept(*form, c.field - 1), 0);
            write(c.typed);
            press(Key::tab);
            EXPECT_EQ(FMActiveField(*form), c.field);
            EXPECT_EQ(record(), before);
            EXPECT_EQ(shown(form_definition(*form).fields[static_cast<std::size_t>(c.field) - 1].label).value,
                c.typed);

            platform::Event press_note = key_event(Key::none);
            press_note.kind = platform::EventKind::mouse_down;
            // Lines are 26 high, so 4 * 26 + 10 falls into the fifth one, where Nota stands.
            press_note.at = {150, 4 * 26 + 10};
            // The rules give way only to the person who corrects the value. In the other runs the
            // reason for the refusal still holds when the next step comes.
            refused_phase = then == correct ? 99 : c.phase;
            switch (then) {
            case correct:
                // The refused text has to go as a whole: with a rest of 1,2,3 before it, the 12
                // would be refused again.
                press(Key::backspace, platform::modifier::shift);
                write(c.field == name ? "Verdi" : c.field == amount ? "12" : "280226");
                press(Key::tab);
                EXPECT_NE(record(), before);
                EXPECT_EQ(FMActiveField(*form), c.field + 1);
                // Leaves the switch for the next run, because the checks below expect an unchanged
                // record.
                continue;
            case cancel:
                // The form does not use the key, so the caller may act on it. Caret and record
                // stay as they are.
                EXPECT_FALSE(press(Key::escape).used);
                break;
            case hide:
                // With -1 the value is given up instead of checked, so this succeeds where the 0
                // of the save case is refused.
                EXPECT_EQ(FMEndaccept(*form, -1), 0);
                break;
            case go_to:
                // The program may move the caret away from a refused value, which a click of the
                // person cannot do.
                EXPECT_EQ(FMGoToField(*form, note, true), 0);
                break;
            case click:
                EXPECT_FALSE(FMClick(*form, press_note));
                break;
            case save:
                EXPECT_GT(FMEndaccept(*form, 0), 0);
                break;
            }
            EXPECT_EQ(record(), before);
            EXPECT_EQ(FMActiveField(*form), then == hide ? 0 : then == go_to ? int {note} : c.field);
            EXPECT_EQ(fields_with_caret(), then == hide ? 0 : 1);
        }
    }
}

// Here the field itself was accepted, so Rossi is already in the record when the form is refused,
// unlike a refusal at the field. With an alert answer of 0 the same code no longer stops anything.
TEST_F(FormTest, the_whole_form_is_refused_at_the_field_that_the_rules_name)
{
    refused_phase = form_phase::accept_ends;
    FMAccept(*form, -1);
    write("Rossi");
    EXPECT_GT(FMEndaccept(*form, 0), 0);
    EXPECT_EQ(FMActiveField(*form), name);
    EXPECT_EQ(text_of(name), "Rossi");
    answer = 0;
    EXPECT_EQ(FMEndaccept(*form, 0), 0) << "a warning that was accepted";
}

TEST_F(FormTest, rules_say_how_far_the_caret_goes)
{
    const FormHandle other = open_form(card());
    FMSetExtra(*other, id("FM02"));
    // The skip counts from the field being left: phase 1 with a skip of 4 gives field 5. Preparing
    // the other form runs its rules inside this one, and must neither use up the skip nor clear
    // it.
    form = FMOpen(*window, card(), {0, 0, 400, 600}, [&](FMDesc&, Code, int phase, std::span<std::byte>) {
        if (phase == 1) {
            FMUserProcSetSkip(4);
            FMPrepareDisplay(*other);  // its own rules run meanwhile
        }
        return 0;
    });
    FMAccept(*form, 0);
    write("Rossi");
    press(Key::tab);
    EXPECT_EQ(FMActiveField(*form), 5);
    EXPECT_EQ(FMGetExtra(*other), id("FM02"));
}

TEST_F(FormTest, with_ctrl_tab_leaves_the_form_in_its_direction)
{
    Form ends = card();
    ends.flags |= form_flag::ends_at_last;
    form = open_form(ends);
    // Starts from Data, in the middle, so that leaving cannot come from having reached the first
    // or last field. The answer tells the caller which way to go on, and no field stays active.
    for (const Key leaving : {Key::tab, Key::back_tab}) {
        ASSERT_EQ(FMAccept(*form, day - 1), 0);
        const FormKeyAnswer answer = press(leaving, platform::modifier::command);
        EXPECT_EQ(answer.next_object, leaving == Key::tab);
        EXPECT_EQ(answer.previous_object, leaving == Key::back_tab);
        EXPECT_EQ(FMActiveField(*form), 0);
    }
}

// The code returned by the rules is turned into words by the reason callback, and the words are
// painted as an item of their own. One more letter takes them away, since they spoke of the
// earlier text.
TEST_F(FormTest, a_reason_stands_beside_its_field_until_the_text_changes)
{
    FormCallbacks callbacks;
    callbacks.reason = [](std::int32_t) { return "Nome già usato"; };
    FMInit(std::move(callbacks));
    const auto told = [this] {
        paint();
        return std::ranges::any_of(
            window->shown(), [](const platform::Shown& thing) { return thing.value == "Nome già usato"; });
    };
    refused_phase = name;
    FMAccept(*form, -1);
    write("Rossi");
    press(Key::tab);
    EXPECT_TRUE(told());
    EXPECT_TRUE(shown("Nome").refused);
    write("x");
    EXPECT_FALSE(told());
}

TEST_F(FormTest, the_decimal_key_of_the_keypad_is_the_comma_in_numbers_alone)
{
    const struct {
        Number field;
        const char* before;
        const char* after;
        const char* value;
    } cases[] = {{amount, "2", "50", "2,50"}, {amount, "1.234", "5", "1.234,50"}, {name, "a", "b", "a.b"},
        {day, "1.2", "26", "01/02/2026"}};
    for (const auto& c : cases) {
        SCOPED_TRACE(c.value);
        form = open_form(card());
        FMAccept(*form, c.field - 1);
        write(c.before);
        platform::Event decimal = key_event(Key::character, ".");
        // The key is known by a letter that differs from its text. An amount takes the comma, so
        // 1.234 and then 5 gives 1.234,50, while a name keeps the point and a date reads it as a
        // separator.
        decimal.letter = U',';
        FMKey(*form, decimal);
        write(c.after);
        press(Key::tab);
        EXPECT_EQ(
            shown(form_definition(*form).fields[static_cast<std::size_t>(c.field) - 1].label).value, c.value);
    }
}

// The hint about lost decimals is no refusal: the field can be left, and the words go on standing
// while the next field is filled. It is tracked apart from the mark of a wrong key, which passes
// with time.
TEST_F(FormTest, decimals_that_are_not_kept_are_told_and_hold_nobody_up)
{
    const auto told = [this] {
        paint();
        const auto all = window->shown();
        const auto found = std::ranges::find_if(all,
            [](const platform::Shown& thing) { return thing.value.find(" diventa ") != std::string::npos; });
        return found == all.end() ? "" : found->value;
    };
    form = open_form(card());
    FMAccept(*form, amount - 1);
    write("0,0245");
    EXPECT_EQ(told(), "Con 2 decimali 0,0245 diventa 0,02");
    press(Key::enter);
    EXPECT_EQ(FMActiveField(*form), day);
    write("010226");
    EXPECT_NE(told(), "") << "who types on can still read it";
    EXPECT_FALSE(shown("Importo").refused);
    FMGoToField(*form, amount, false);
    // The old figure was selected on entry, so 3,5 stands alone and fits. The 55 below makes it
    // 3,555, one decimal too many, and the hint returns.
    write("3,5");
    EXPECT_EQ(told(), "") << "it is typed again";
    write("55");
    EXPECT_NE(told(), "");
    write("x");
    EXPECT_TRUE(shown("Importo").refused) << "a wrong key is seen all the same";
    platform::advance_clock(60);
    // Advancing the clock alone changes nothing on the form; the idle call is what lets the mark
    // of the wrong key run out.
    FMIdle(*form);
    EXPECT_FALSE(shown("Importo").refused);
    EXPECT_NE(told(), "") << "the figure still stands there";
    FMClearModified(*form);
    EXPECT_EQ(told(), "") << "another card may be shown now";
}

// Nota holds five letters. Five typed letters let the first Return pass; with seven, the first
// Return stays and shows the field as refused, and the second one goes on. Typing and pasting must
// agree in this.
TEST_F(FormTest, who_leaves_a_full_field_at_once_is_held_where_letters_were_lost)
{
    FMAccept(*form, note - 1);
    write("m5uxc");
    press(Key::enter);
    EXPECT_NE(FMActiveField(*form), note) << "all of it had room";
    for (const bool pastes : {false, true}) {
        FMGoToField(*form, note, false);
        pastes ? paste("m5uxcr1") : write("m5uxcr1");
        press(Key::enter);
        EXPECT_EQ(FMActiveField(*form), note);
        EXPECT_TRUE(shown("Nota").refused);
        press(Key::enter);
        EXPECT_NE(FMActiveField(*form), note) << "who has seen it goes on";
    }
}

TEST_F(FormTest, a_name_stands_for_the_code_that_it_means)
{
    Form coded = card();
    coded.fields[note - 1].lookup = id("DBCF");
    coded.fields[note - 1].edit_length = 5;
    std::string left_by;
    // The meaning gets the text as typed, in small letters, although the field makes capitals, and
    // may be longer than the field. Its answer is a code to store, a question still open, a
    // refusal in words, or nothing, which leaves the text to stand for itself.
    FMSetMeaning([&](FMDesc&, const FormTyped& typed) {
        left_by = !typed.key ? "" : typed.key->key == Key::tab ? "Tab" : "Return";
        return typed.text == "ferramenta" ? FormMeaning {.code = "C0001"}
            : typed.text == "rossi"       ? FormMeaning {.asks = true}
            : typed.text.size() > 5       ? FormMeaning {.refusal = "Nessun cliente"}
                                          : FormMeaning {};
    });
    // In the case of rossi the rules would refuse too, but no alert comes, so they are not asked
    // while the meaning is open. For c0009 the meaning has nothing to say, and the rules raise the
    // one alert.
    const struct {
        const char* typed;
        int refused_by_rules;
        const char* stored;
        bool goes_on;
    } cases[] = {{"ferramenta", 99, "C0001", true}, {"c0002", 99, "C0002", true}, {"c0009", note, "", false},
        {"rossi", note, "", false}, {"bianchini", 99, "", false}};
    for (const auto& c : cases) {
        SCOPED_TRACE(c.typed);
        form = open_form(coded);
        refused_phase = c.refused_by_rules;
        ASSERT_EQ(FMAccept(*form, note - 1), 0);
        write(c.typed);
        press(Key::tab);
        EXPECT_EQ(text_of(note), c.stored);
        EXPECT_EQ(FMActiveField(*form) != note, c.goes_on);
        EXPECT_EQ(alerts.size(), std::string_view(c.typed) == "c0009" ? 1u : 0u);
        alerts.clear();
    }
    EXPECT_EQ(left_by, "Tab");
    // The callback belongs to no form and refers to left_by, so it must be gone before this test
    // returns.
    FMSetMeaning({});
}

TEST_F(FormTest, a_name_stands_for_a_number_too)
{
    constexpr int list = key + 1;
    Form numbered = card();
    add(numbered, "Listino", item_type::integer, 2, 6, 0x0101, display::right);
    form = open_form(numbered);
    ASSERT_TRUE(FMSetNumberedCode(*form, numbered.items[list - 1].id, id("DBLI")));
    // A text that the number field takes by itself, such as 12, is stored as it is; ingrosso is
    // replaced by 3; the rest is refused.
    FMSetMeaning([](FMDesc&, const FormTyped& typed) {
        return typed.text == "ingrosso" ? FormMeaning {.code = "3"}
            : typed.accepted            ? FormMeaning {}
                                        : FormMeaning {.refusal = "Nessun listino"};
    });
    // All three run on the same form, so the refused al, given up with -1, leaves the 3 of the run
    // before it.
    for (const auto& [typed, stored] :
        {std::pair("12", "12"), std::pair("ingrosso", "3"), std::pair("al", "3")}) {
        ASSERT_EQ(FMAccept(*form, list - 1), 0);
        write(typed);
        press(Key::tab);
        FMEndaccept(*form, -1);
        EXPECT_EQ(shown("Listino").value, stored) << typed;
    }
    FMSetMeaning({});
}

// The program works while a person types: stock, totals and names are shown anew between two keys.
TEST_F(FormTest, what_is_being_typed_stays_while_the_form_is_shown_anew)
{
    form = FMOpen(*window, card(), {0, 0, 400, 600}, {});
    const struct {
        Number field;
        const char* stored;
        const char* first;
        const char* rest;
        const char* value;
    } cases[] = {{name, "Bianchi", "Ros", "si", "Rossi"}, {amount, "12", "2", "7", "27,00"},
        {day, "1/2/26", "3/", "4/26", "03/04/2026"}, {kind, "e", "p", "a", "Parrocchia"}};
    for (const auto& c : cases) {
        SCOPED_TRACE(c.value);
        const std::string label = card().fields[c.field - 1].label;
        // With 0 the update names no single field; with note it names one in which nobody is
        // typing. Neither may touch the text under the caret.
        for (const Code redrawn : {Code {0}, Code {note}}) {
            // A value is stored first, so that a wrong update would show: putting the stored text
            // back, or selecting Ros again so that si replaces it, would spoil Rossi. In the list,
            // p alone means Privato, so Parrocchia proves that the p was remembered.
            ASSERT_EQ(FMAccept(*form, c.field - 1), 0);
            write(c.stored);
            FMEndaccept(*form, 0);
            ASSERT_EQ(FMAccept(*form, c.field - 1), 0);
            write(c.first);
            EXPECT_GE(FMFieldUpdate(*form, redrawn).code, 0);
            write(c.rest);
            FMEndaccept(*form, 0);
            EXPECT_EQ(shown(label).value, c.value);
        }
    }
}

TEST_F(FormTest, the_caret_stays_where_it_was_put_while_the_form_is_shown_anew)
{
    ASSERT_EQ(FMAccept(*form, name - 1), 0);
    write("Rossi");
    FMEndaccept(*form, 0);
    ASSERT_EQ(FMAccept(*form, name - 1), 0);
    // End takes the selection off. If the update selected the text again, the next letters would
    // replace Rossi instead of following it.
    press(Key::end);
    EXPECT_GE(FMFieldUpdate(*form, 0).code, 0);
    write(" Ugo");
    EXPECT_EQ(shown("Nome").value, "Rossi Ugo");
}

// The counterpart of keeping what is typed. The new value shows when nothing was typed, when the
// update names this very field, or when the whole form is prepared for another record.
TEST_F(FormTest, a_field_that_the_program_fills_shows_what_it_holds_now)
{
    const auto fill = [this](std::string_view text) {
        EXPECT_GE(FMFieldSet(*form, name, std::as_bytes(std::span(text))).code, 0);
    };
    ASSERT_EQ(FMAccept(*form, name - 1), 0);
    fill("Rossi");
    EXPECT_GE(FMFieldUpdate(*form, 0).code, 0);
    EXPECT_EQ(shown("Nome").value, "Rossi") << "nobody had typed";
    write("x");
    fill("Verdi");
    EXPECT_GE(FMFieldUpdate(*form, name).code, 0);
    EXPECT_EQ(shown("Nome").value, "Verdi") << "this very field";
    write("x");
    fill("Bianchi");
    FMPrepareDisplay(*form);
    EXPECT_EQ(shown("Nome").value, "Bianchi") << "another record";
}

// The caret enters a locked form as well, but FMAccept answers 1. Unlocking changes the look at
// once, from 13.584,00 to 13584,00, without a new FMAccept.
TEST_F(FormTest, a_locked_amount_keeps_its_separators_under_the_caret)
{
    ASSERT_EQ(FMAccept(*form, amount - 1), 0);
    write("13584");
    FMEndaccept(*form, 0);
    FMLock(*form, locked_by_another);
    EXPECT_EQ(FMAccept(*form, amount - 1), 1);
    EXPECT_EQ(shown("Importo").value, "13.584,00");
    FMLock(*form, 0);
    EXPECT_EQ(shown("Importo").value, "13584,00") << "to be typed over";
}

TEST_F(FormTest, a_locked_form_changes_by_no_input)
{
    Form with_mark = card();
    with_mark.fields[note - 1].flags = field_flag::mark;
    form = open_form(with_mark);
    FMLock(*form, locked_by_another);
    const auto before = record();
    EXPECT_EQ(FMAccept(*form, -1), 1);
    // Moves through all six fields with Return, so that each kind gets letters, the space that
    // would set a mark, deletions, a paste and a click. The caret may move; the record may not.
    for (int field = name; field <= key; ++field) {
        write("x ");
        press(Key::backspace);
        press(Key::remove);
        paste("12");
        FMEdit(*form, 101);
        platform::Event click = key_event(Key::none);
        click.at = {150, (field - 1) * 26 + 10};
        for (const auto kind : {platform::EventKind::mouse_down, platform::EventKind::mouse_up}) {
            click.kind = kind;
            FMClick(*form, click);
        }
        EXPECT_EQ(FMActiveField(*form), field);
        press(Key::down);
        press(Key::enter);
    }
    FMEndaccept(*form, 0);
    EXPECT_EQ(record(), before);
    EXPECT_FALSE(FMModified(*form));
    EXPECT_EQ(alerts.front(), locked_by_another);
}

TEST_F(FormTest, typed_and_pasted_texts_are_taken_as_people_mean_them)
{
    struct Case {
        Number field;
        const char* typed;
        const char* pasted;
        const char* expected;
    };
    // Spaces, signs and line ends around a paste are dropped. In 1234.500 the point cannot group
    // thousands after four digits, so it begins the decimals. A paste with a letter that the field
    // does not take is refused as a whole: after bя not even the b is there.
    const Case cases[] = {
        {amount, "1.234.567,89", "", "1.234.567,89"},
        {amount, "", "€ 1.234\n", "1.234,00"},
        {amount, "", "1 234,5", "1.234,50"},
        {amount, "", "1234.500", "1.234,50"},
        {amount, "12", "", "12,00"},
        {day, "", "31/12/2025", "31/12/2025"},
        {day, "", " 31 12 2025 ", "31/12/2025"},
        {day, "", "31-12-2025", "31/12/2025"},
        {day, "1.2.26", "", "01/02/2026"},
        {note, "ab", "cd", "ABCD"},
        {note, "abcdefgh", "", "ABCDE"},
        {name, "Cantù", "", "Cant"},  // bytes of UTF-8, one by one, are no letters
        {name, "", "Cantù", "Cantù"},
        {name, "", "A\u00A012\u00A0", "A 12"},
        {name, "a", "bя", "a"},
        {name, "", "\tSarti & C. \n", "Sarti & C."},  // ten characters, as many as there is room for
        {name, "Sarti", " & C.", "Sarti & C."},
        {key, "segreto", "", "•••••••"},
    };
    for (const Case& c : cases) {
        SCOPED_TRACE(std::string(c.typed) + "|" + c.pasted);
        form = open_form(card());
        FMAccept(*form, c.field - 1);
        write(c.typed);
        // An empty text means that the case has no paste.
        if (*c.pasted)
            paste(c.pasted);
        press(Key::tab);
        EXPECT_EQ(shown(form_definition(*form).fields[static_cast<std::size_t>(c.field) - 1].label).value,
            c.expected);
    }
}

TEST_F(FormTest, a_pasted_fraction_keeps_its_point)
{
    constexpr EDFRules price {.length = 14, .check = 0x0303, .content = FieldContent::number};
    EDFRules rate = price;
    rate.is_exchange_rate = true;
    rate.check = 0x0300;
    // A point after a lone zero begins decimals, so 0.250 becomes 0,250, while 1.250 is read as a
    // grouped 1250. Other dashes become a plain minus. An exchange rate keeps its point.
    const struct {
        const EDFRules& rules;
        const char* pasted;
        const char* text;
    } cases[] = {{price, "0.250", "0,250"}, {price, "-0.125", "-0,125"}, {price, "1.250", "1250"},
        {price, "\u2212 1.250,50 €", "-1250,50"}, {price, "–12,5", "-12,5"}, {rate, "25.185 ", "25.185"}};
    for (const auto& c : cases) {
        EDFField field(c.rules, "", EDFField::Caret::at_end);
        platform::set_clipboard_text(c.pasted);
        field.edit(field_edit::paste);
        EXPECT_EQ(field.text(), c.text);
    }
}

TEST_F(FormTest, a_double_click_chooses_a_whole_figure)
{
    platform::Event twice = key_event(Key::none);
    twice.kind = platform::EventKind::mouse_down;
    twice.clicks = 2;
    // Separators and a plus belong to the figure when the text is a number or a sum. In a date the
    // double click takes one part, and in a text with words just the digits: 12 out of 12,5 metri.
    const struct {
        const char* text;
        const char* chosen;
    } cases[] = {{"1.234,50", "1.234,50"}, {"10+5", "10+5"}, {"20/03/2026", "20"}, {"12,5 metri", "12"}};
    for (const auto& c : cases) {
        EDFField field({.length = 20}, c.text, EDFField::Caret::at_end);
        field.click(twice, 1);
        EXPECT_EQ(field.selection(), c.chosen);
    }
}

// Somebody types the next article's code at a price, and looks up only at the quantity.
TEST_F(FormTest, a_key_changes_only_a_whole_value)
{
    // Tells which letters are commands, not whether they apply now. The e of vite4 is among them,
    // but vit is no number, so it has to be typed as text.
    kt2_set_field_cmd_proc([](int check, int character) {
        const std::string_view commands = check == field_check::date ? "+-" : "*eEl";
        return std::int32_t {commands.find(static_cast<char>(character)) != commands.npos};
    });
    constexpr EDFRules price {.length = 14, .check = 0x0300, .content = FieldContent::number};
    constexpr EDFRules date {.length = 10, .check = 0x0502, .content = FieldContent::date};
    // A star works on the 90,00 that stands there, but the l of lampada begins a new text. In a
    // date the minus is a separator while the date is still being written with dashes, as in
    // 15-03-2010, and a command once it is whole, as after 15-03-10 or 15/03.
    const struct {
        EDFRules rules;
        const char* stands;
        const char* typed;
        const char* text;  // what it is when the command comes
        bool commands;
    } cases[] = {
        {price, "", "vite4", "vite4", false},
        {price, "", "elle*4", "elle*4", false},
        {price, "90,00", "lampada", "lampada", false},
        {price, "90,00", "*", "90,00", true},
        {price, "", "-1.200,5e", "-1.200,5", true},
        {date, "", "15-03-2010", "15-03-2010", false},
        {date, "", "15-03-10-", "15-03-10", true},
        {date, "", "1503-", "1503", true},
        {date, "", "2027-03", "2027-03", false},
        {date, "", "15/03-", "15/03", true},
        {date, "15/03/2010", "-", "15/03/2010", true},
    };
    for (const auto& c : cases) {
        // What stands is selected, so a letter that is no command replaces it, while a command
        // leaves it in place.
        EDFField field(c.rules, c.stands, EDFField::Caret::selects_all);
        bool commands = false;
        for (const char letter : std::string_view(c.typed))
            commands |= field.key(key_event(Key::character, {&letter, 1})).kind == EDFAnswer::command;
        EXPECT_EQ(field.text(), c.text) << c.typed;
        EXPECT_EQ(commands, c.commands) << c.typed;
    }
    kt2_set_field_cmd_proc(nullptr);
}

TEST_F(FormTest, a_key_makes_no_amount_that_the_field_cannot_show)
{
    kt2_set_field_cmd_proc([](int, int character) { return std::int32_t {character == '*'}; });
    // Makes the star turn the 1 into the largest amount there is. The form must then raise
    // too_large, leave the record alone and still show the 1.
    const AdjustProcedures largest {.command = [](int, std::span<std::byte> value) {
        SetFixedMax(static_cast<int>(value.size()), value.data());
        return Result(0);
    }};
    ASSERT_TRUE(CKSetAdjustProc(field_check::decimal, largest).ok());
    const auto before = record();
    FMAccept(*form, amount - 1);
    write("1*");
    EXPECT_EQ(alerts, std::vector<std::int32_t> {field_check::too_large.code});
    EXPECT_EQ(record(), before);
    EXPECT_EQ(shown("Importo").value, "1");
    CKOpen();
    kt2_set_field_cmd_proc(nullptr);
}

TEST_F(FormTest, words_are_jumped_selected_and_brought_back)
{
    FMAccept(*form, -1);
    write("via Roma");
    // Selects back to the start of the word, so that Po replaces Roma alone.
    press(Key::left, platform::modifier::command | platform::modifier::shift);
    write("Po");
    EXPECT_EQ(shown("Nome").value, "via Po");
    press(Key::home);
    press(Key::right, platform::modifier::command);
    press(Key::end, platform::modifier::shift);
    FMEdit(*form, 101);
    EXPECT_EQ(platform::clipboard_text(), "Po");
    // Brings back what the field held before the typing, which was nothing.
    FMEdit(*form, 100);
    EXPECT_EQ(shown("Nome").value, "");
}

TEST_F(FormTest, a_list_opens_under_its_field)
{
    FMAccept(*form, kind - 1);
    press(Key::down);
    press(Key::end);
    // End had moved the choice in the open list, but Escape closes it without taking anything.
    // Further down, one Return both takes the entry and goes on to the next field.
    press(Key::escape);
    EXPECT_EQ(shown("Tipo").value, "");
    press(Key::down);
    write("pa");
    press(Key::enter);
    EXPECT_EQ(shown("Tipo").value, "Parrocchia");
    EXPECT_EQ(FMActiveField(*form), note);
}

// Nota is marked as passed, so Return goes from field 4 to field 6, whether the list was open or
// not.
TEST_F(FormTest, return_passes_the_same_fields_from_an_open_list)
{
    Form passing = card();
    passing.flags |= form_flag::ends_at_last;
    passing.fields[note - 1].flags |= field_flag::passed;
    form = open_form(passing);
    for (const bool opens : {false, true}) {
        ASSERT_EQ(FMAccept(*form, kind - 1), 0);
        if (opens)
            press(Key::down);
        write("p");
        press(Key::enter);
        EXPECT_EQ(FMActiveField(*form), key);
        FMEndaccept(*form, 0);
    }
}

TEST_F(FormTest, letters_that_begin_no_entry_leave_the_choice_as_it_was)
{
    // Another name answers with the position of its entry, counted from 1, so PSA means Azienda; 0
    // means that no entry is known.
    FMSetOtherNames([](Code, std::string_view typed) { return typed == "PSA" ? 1 : 0; });
    constexpr int glance = 36;  // ticks
    // In the typed texts a space stands for a pause and < for Backspace. Without a pause pzpa is
    // one beginning that fits nothing, so Ente stays; after a pause the letters begin anew.
    // Backspace takes back one letter, even after pauses: px, then < and a, gives pa. The same
    // letter again goes on to the next entry with it.
    for (const bool opens : {false, true})
        for (const auto& [typed, value] : std::initializer_list<std::pair<const char*, const char*>> {
                 {"pe", "Ente"}, {"pzpa", "Ente"}, {"x", "Ente"}, {"pp", "Parrocchia"}, {"pa", "Parrocchia"},
                 {"PSA", "Azienda"}, {"pz a", "Azienda"}, {"px pa", "Parrocchia"}, {"pe<a", "Parrocchia"},
                 {"pzx<<r", "Privato"}, {"px  <a", "Parrocchia"}, {"p<", "Ente"}, {"ppp<", "Parrocchia"}}) {
            ASSERT_EQ(FMAccept(*form, kind - 1), 0);
            // Each case starts from a stored Ente and a fresh FMAccept, so that neither the choice
            // nor the letters of the case before it can help.
            press(Key::remove);
            write("e");
            FMEndaccept(*form, 0);
            ASSERT_EQ(FMAccept(*form, kind - 1), 0);
            if (opens)
                press(Key::down);
            for (const char letter : std::string_view(typed))
                if (letter == ' ')
                    platform::advance_clock(glance);
                else if (letter == '<')
                    press(Key::backspace);
                else
                    write({&letter, 1});
            press(Key::tab);
            FMEndaccept(*form, 0);
            EXPECT_EQ(shown("Tipo").value, value) << typed << opens;
        }
    ASSERT_EQ(FMAccept(*form, kind - 1), 0);
    write("p");
    EXPECT_FALSE(shown("Tipo").refused);
    write("x");
    EXPECT_TRUE(shown("Tipo").refused) << "who sees the choice go back reads why";
    FMSetOtherNames({});
}

TEST_F(FormTest, a_mark_is_set_by_the_space_key_and_a_refused_one_comes_off)
{
    Form marks = card();
    marks.fields[note - 1].flags = field_flag::mark;
    form = open_form(marks);
    FMAccept(*form, note - 1);
    const auto empty = record();
    // The rules are asked at the key itself, not when the field is left. A set mark fills all five
    // bytes of the field, and a refused one leaves the record as it was.
    write(" ");
    EXPECT_EQ(text_of(note), std::string(5, '\xA5'));
    write(" ");
    EXPECT_EQ(record(), empty);
    refused_phase = note;
    write(" ");
    EXPECT_EQ(record(), empty);
}

TEST_F(FormTest, a_mark_stays_when_alt_is_pressed_with_the_letter_of_no_button)
{
    Form marks = card();
    marks.fields[note - 1].flags = field_flag::mark;
    marks.fields[note - 1].list = id("yeno");
    form = open_form(marks);
    FMAccept(*form, note - 1);
    const auto empty = record();
    // The event has no text and its letter is 0, so it can match no button of the list.
    press(Key::character, platform::modifier::option);
    EXPECT_EQ(record(), empty);
}

TEST_F(FormTest, a_click_on_a_label_enters_its_field)
{
    const Rect note = shown("Nota").place;
    platform::Event click = key_event(Key::none);
    click.kind = platform::EventKind::mouse_down;
    // Ten to the left of the field's own place, where the label stands. No FMAccept came before,
    // so the click itself starts the typing.
    click.at = {note.left - 10, note.top + 10};
    EXPECT_TRUE(FMClick(*form, click));
    EXPECT_TRUE(shown("Nota").focused);
}

TEST_F(FormTest, a_click_selects_the_text_and_another_one_goes_among_its_letters)
{
    FMAccept(*form, name - 1);
    write("Rossi");
    press(Key::tab);
    const Rect place = shown("Nome").place;
    const auto mouse = [&](platform::EventKind kind, int x) {
        platform::Event event = key_event(Key::none);
        event.kind = kind;
        event.clicks = kind == platform::EventKind::mouse_down;
        event.at = {x, place.top + 10};
        FMClick(*form, event);
    };
    // Press, move and release, then type: the resulting text shows what was selected. A move of 1
    // still counts as a click.
    const auto typed_after = [&](int pressed_at, int released_at, const char* text) {
        mouse(platform::EventKind::mouse_down, pressed_at);
        mouse(platform::EventKind::mouse_move, released_at);
        mouse(platform::EventKind::mouse_up, released_at);
        write(text);
        return shown("Nome").value;
    };
    const int begins = place.left + 5;
    EXPECT_EQ(typed_after(begins, begins + 1, "Verdi"), "Verdi");
    EXPECT_EQ(typed_after(begins, begins, "x"), "xVerdi") << "the caret is there already";
    // The caret has to leave, because only the click that enters a field selects all of it.
    press(Key::tab);
    EXPECT_EQ(typed_after(begins, place.right - 5, "Neri"), "Neri");
    press(Key::tab);
    // Pressed behind the last letter and drawn back to just after the N, this selects eri, which
    // the a replaces.
    EXPECT_EQ(typed_after(place.right - 5, begins + 12, "a"), "Na") << "who holds the button selects letters";
}

TEST_F(FormTest, rows_beyond_the_visible_ones_are_reached_and_kept)
{
    Form rows = card();
    for (FormField& field : rows.fields)
        field.line = 0;
    rows.flags |= form_flag::rows;
    rows.rows = 100;
    rows.visible_rows = 5;
    // The step is the length of one row, 35 bytes, so it must be taken before the record is
    // multiplied to hold all hundred.
    rows.row_step = rows.record_length;
    rows.record_length *= rows.rows;
    form = open_form(rows);
    FMAccept(*form, -1);
    // Twenty pages of five visible rows are enough to reach the last row, and the caret must stop
    // there.
    for (int page = 0; page < 20; ++page)
        press(Key::page_down);
    write("ultima");
    press(Key::up);
    const int fields = static_cast<int>(rows.items.size());
    // Field numbers run on through the rows. Up from row 100 leads to row 99, whose first field is
    // 98 * 6 + 1 = 589.
    EXPECT_EQ(FMActiveField(*form), 98 * fields + 1);
    Kt2Image last;
    ASSERT_EQ(FMKt2SingleRowImage(*form, 100, last), 0);
    EXPECT_EQ(std::to_integer<char>(field_bytes(last, name)[0]), 'u');
    EXPECT_LT(FMKt2SingleRowImage(*form, 101, last), 0);
    EXPECT_EQ(fields_with_caret(), 1);
    press(Key::tab);
    write("1,2,3");
    // Scrolls the field being typed in out of sight. It stays active with its refused 1,2,3, and
    // FMEndaccept has to bring it back for the person to see.
    FMVScroll(*form, -50);
    EXPECT_EQ(fields_with_caret(), 0);
    EXPECT_GT(FMEndaccept(*form, 0), 0);
    EXPECT_EQ(fields_with_caret(), 1) << "what is refused comes back into sight";
}

TEST_F(FormTest, a_high_form_turns_to_the_section_of_the_caret)
{
    Form sections = card();
    for (std::size_t i = 0; i < sections.fields.size(); ++i)
        sections.fields[i].line += i < 3 ? 1 : 2;
    sections.groups = {{"&Anagrafica", 0, 0, 60, true}, {"&Contabilità", 0, 4, 60, true}};
    form = FMOpen(*window, sections, {0, 0, form_size(sections).height, 600}, {});
    FMAccept(*form, day - 1);
    // Data is the last field of the first section, so this Tab has to turn to the second one, and
    // Nome may no longer be drawn.
    press(Key::tab);
    EXPECT_EQ(shown("Tipo").group, "Contabilità");
    paint();
    for (const platform::Shown& thing : window->shown()) {
        EXPECT_NE(thing.label, "Nome");
        if (thing.kind != platform::Shown::Kind::tab || thing.label != "Anagrafica")
            continue;
        platform::Event click = key_event(Key::none);
        click.kind = platform::EventKind::mouse_down;
        click.at = {thing.place.left + 5, thing.place.top + 5};
        // The letter after the & in the title becomes the access key, and the & itself is not part
        // of the label.
        EXPECT_EQ(thing.access, U'A');
        EXPECT_TRUE(FMClick(*form, click));
        break;
    }
    // Holds only if the tab was found and clicked, since the caret was in Tipo until then.
    EXPECT_EQ(FMActiveField(*form), name);
}

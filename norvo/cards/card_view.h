// What a card window shows of its open card: the forms of its type and page, where the caret stands, and the
// words around them.
#pragma once

#include "norvo/cards/code_names.h"
#include "norvo/cards/open_card.h"
#include "norvo/cards/shown_currency.h"

#include <map>

namespace norvo {

std::string shown_currency_in_words();

class CardView {
public:
    CardView(OpenCard& card, Window* window, WMRecord* record);

    void show_card();        // another one, or the same in another state: from its first page and field
    void turn_to(int page);  // from 1; not while a field is refused
    void turn_by(int pages);
    bool is_pages(Code object) const { return object == of_type("PAG"); }

    // The caret
    struct Caret {
        Code object = 0;  // 0: in no form
        int field = 0;
    };
    Caret caret() const;
    FMDesc* form_with_caret() const;
    bool leave_field();                              // false: it is refused, and keeps the caret
    void return_to(Caret caret);                     // unless it has been put elsewhere
    void go_to(FieldId field, int row);              // row 0: the last
    Code seen_last() const { return last_entered; }  // a field; 0: none yet

    bool is_template() const { return template_mode; }
    void set_template_mode(bool on) { template_mode = on; }

    // Lire instead of euro, or the reverse, until another window comes in front.
    void switch_currency();
    void use_books_currency();

    // The words
    std::string name() const;  // of the record, for a question
    void show_hint(std::string text) { set_text(id("HELP"), std::move(text)); }
    void changed() { stale = true; }
    void refresh();  // heading, names of codes, the line about the row
    void entered(const CardForms::Part& part, Code field);
    // In the window's foot, or its heading where that is too narrow. False: it is cut there, too.
    bool tell(std::string_view text);
    void tell_outcome(std::string_view text);  // of a save: the heading has it until somebody types again
    void tell_saved();                         // beside the name, for a moment

private:
    Code of_type(const char (&name)[4], int type = 0) const;
    int pages() const;
    void show_objects();
    void focus_first();
    void show_heading();
    void show_help();
    void set_text(Code object, std::string text);

    OpenCard& card;
    Window* window;
    WMRecord* record;
    int page = 1;
    std::map<int, Caret> left_at;  // the other pages
    Code last_entered = 0;
    std::string help;  // on that field
    bool stale = true;
    std::uint32_t saved_at = 0;  // ticks, while the window says so
    bool template_mode = false;
    bool other_currency = false;
    CodeNames names;
    std::map<Code, std::string> texts;  // that the window's objects show
    std::string told;
    bool told_outcome = false;
};

}

// The card window of every archive: one open card, its form, and the buttons around it.
#pragma once

#include "norvo/cards/list_window.h"
#include "norvo/cards/open_card.h"

namespace norvo {

class CardWindow {
public:
    CardWindow(archinfo& archive, Window* window, WMRecord* record);

    // Each asks first when something typed would be lost, and does nothing when the user wants to keep it.
    void show_new();
    void show_row();  // the list's current one
    void show_record(std::int32_t record);
    void duplicate();

    void edit();
    bool save();  // false: refused, and everything stands as it was typed
    void cancel();
    bool arch_modified() const;
    bool may_leave();

    void opened();
    void closed();  // the list returns to the card that was seen last
    void idle();
    bool key(const platform::Event& event);
    bool used(Code object, int number);

    OpenCard card;

private:
    void install_rules();
    std::int32_t judge(Code field, int phase, std::span<std::byte> value);
    std::int32_t judge_all(std::span<std::byte> item);
    void accept();
    void display(std::int32_t record);
    void display_new();
    void show_behind_last();  // where a list has its new card
    void step(int rows);
    void command(Code object, int number);  // of the archive's own buttons
    void tell(std::string_view text);       // in the window's foot
    void name_codes();                      // what they mean, beside their fields
    std::uint32_t buttons();

    archinfo& archive;
    Window* window;
    WMRecord* record;
    std::shared_ptr<SharedList> list;
    FormHandle form;
    std::int32_t last;  // the record that was shown or saved last
    bool saving = false;
    std::map<Code, std::optional<std::string>> named;  // the codes whose names are shown, by field
};

CardWindow* open_card_window(const archinfo& archive);  // none while it is closed

}

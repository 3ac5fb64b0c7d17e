// The card window of every archive: one open card, its forms, and the buttons around it.
#pragma once

#include "norvo/cards/card_view.h"
#include "norvo/cards/list_window.h"
#include "norvo/cards/typed_fields.h"

namespace norvo {

struct CardButton {
    Code object = 0;  // 0: none
    int number = 0;
};

class CardWindow final : public CardHolder {
public:
    CardWindow(archinfo& archive, Window* window, WMRecord* record);

    // Each asks first when something typed would be lost, and does nothing when the user wants to keep it.
    void show_new();
    void show_row();  // the list's current one
    void show_record(std::int32_t record);
    void duplicate();
    void show_template();  // to be changed; saving it closes the window
    void fill_from_template();
    void choose_type(int type) override;
    void begin(int type);  // a new card in place of the one that is typed, of which nothing stays

    bool edit() override;
    bool save();  // false: refused, and everything stands as it was typed
    bool save_and_stay() override;
    void show_again() override;
    void go_to(FieldId field, int row = 0) override { view.go_to(field, row); }
    void tell(std::string_view news);  // a line in its foot, or a message where that has no room for it
    // A notice at a cell, which can be read for a while and stops nobody. An empty one takes it back.
    void tell_at_cell(const Row& row, FieldId column, std::string notice);
    void name_again() { view.changed(), view.refresh(); }  // before a question: else in the next idle turn
    void send();                           // the files that the card leaves as, once it is saved
    void show_next_step(CardButton next);  // what most people press on a stored card, in each idle turn
    void cancel();
    bool arch_modified() const override;
    bool may_leave();

    void opened();
    void closed();  // the list returns to the card that was seen last
    void idle();
    void follow_behind();                              // an idle turn, once others have written
    void went_behind() { view.use_books_currency(); }  // the amounts of other windows must not be misread
    bool key(const platform::Event& event);
    bool used(Code object, int number);

    OpenCard card;

private:
    enum class AfterSave { as_usual, stay };

    void show_message();
    std::int32_t judge(Code object, Code field, int phase);
    bool passes_checks();
    std::string rows_asked_about(std::int32_t warning) const;
    bool save(AfterSave then);
    bool save_template();
    void display_template();
    int row_seen_last() const;
    void follow_others();
    void switch_currency();
    void stop_typing();  // without checks
    void accept();
    void display(std::int32_t record);
    void display_new(int type = 0);
    void show_behind_last();  // where a list has its new card
    void stay();              // with the card that may not be left, also in the list
    void step(int rows);
    void command(Code object, int number);  // of the archive's own buttons
    void press(int button);                 // of the common ones
    bool has_partner();                     // who reads the card as a file
    void show_sending();
    std::uint32_t buttons();

    archinfo& archive;
    Window* window;
    WMRecord* record;
    CardView view;
    std::shared_ptr<SharedList> list;
    std::int32_t last;              // the record shown or saved last, or the one before it once it is deleted
    std::int32_t left_for_new = 0;  // the one that stood here before a new card was begun
    TypedFields typed;              // since the card is shown
    bool has_kept_values = false;   // from before its type was changed
    CardButton filled;              // among the archive's own
    bool is_open = false;
    std::string message;  // for the next idle turn: what tells it may be in the middle of its work
    std::int32_t rereads = archive.rereads;  // when the card was last compared
};

CardWindow* open_card_window(const archinfo& archive);  // none while it is closed
void follow_others_behind(
    const Window* front);  // the cards and lists that are seen beside it have no turns of their own
void lock_cards_again();   // that are being changed, in a new session; not those that others have changed

}

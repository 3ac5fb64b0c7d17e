// The part that find and lookup windows share: a text, the key it is compared with, and how.
#pragma once

#include "kt4/windows/window.h"
#include "norvo/cards/column_search.h"
#include "norvo/cards/name_search.h"

namespace norvo {

// A popup from which one of the archive's keys is chosen, and the key (by its number) that it shows.
void offer_keys(WMRecord* record, Code popup, const std::vector<KeyName>& keys);
void show_key(WMRecord* record, Code popup, const std::vector<KeyName>& keys, int number);

// Why nothing was found, where the archive couldn't be asked or read: whoever reads "none" types the card
// again.
std::string search_failed(std::int32_t code);

class SearchPanel {
public:
    SearchPanel(const archinfo& archive, const ListLogic& logic, Window* window, WMRecord* record);

    void install();  // while the window opens
    void opened();
    bool used(Code object, int number);  // false: not one of its objects
    bool has_caret() const;
    bool text_left();  // once after something was typed and the field was left

    std::string typed() const;  // UTF-8
    void type(std::string_view text);
    void show_found_by(int key);        // by another search than its own
    std::string in_words() const;       // what is looked for: Ragione sociale inizia con "ros"
    std::string nothing_found() const;  // in words, with a way that may find more
    const std::vector<KeyName>& names() const { return keys; }
    int key() const { return keys.empty() ? 1 : keys[chosen_key].number; }
    std::vector<RecordSpec> find();  // what the text finds; the caret stays when it finds nothing
    void accept();

    const archinfo& archive;

private:
    void choose_search(const KeyName& key);
    void choose_key(std::size_t place);
    std::vector<RecordSpec> find_by(const KeyName& key) const;
    std::vector<RecordSpec> find_by_other_keys();
    bool looks_anywhere_too() const;
    std::vector<RecordSpec> find_in_other_ways();
    std::vector<RecordSpec> take(FoundInColumn shown);
    std::vector<RecordSpec> take(CalledSo known);
    std::string in_words(const std::string& what) const;

    const ListLogic& logic;
    Window* window;
    WMRecord* record;
    std::vector<KeyName> keys;
    std::size_t chosen_key = 0;
    bool key_was_chosen = false;  // by the person, as the next
    bool way_was_chosen = false;
    KeySearch search = KeySearch::from_start;
    std::string found_in;  // a column, in words, where no key has found it
    bool left = false;
    std::string not_found;  // leaving this text again searches no more: the way to the keys is free
};

}

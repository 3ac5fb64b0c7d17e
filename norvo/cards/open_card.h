// A card that someone looks at or works on: its record, its lock, its rules, and the way to a safe save. It
// works on the record of a form, with or without a window around it.
#pragma once

#include "norvo/cards/card.h"

#include <map>
#include <optional>
#include <string>

namespace norvo {

// Held while it lives; other users may look at the record but not change it.
class RecordLock {
public:
    RecordLock() = default;
    ~RecordLock() { release(); }
    RecordLock(const RecordLock&) = delete;
    RecordLock& operator=(const RecordLock&) = delete;

    Result take(Code archive, std::int32_t record, std::int32_t* holder);  // the client that holds it
    void release();

private:
    Code archive = 0;
    std::int32_t record = 0;
};

enum class CardState { empty, viewing, adding, editing };

class OpenCard {
public:
    explicit OpenCard(const archinfo& archive);

    // A form's fields and its record; without a window there is no `form`. To be called again when the form
    // was replaced.
    void attach(const forms::Form& definition, Kt2Image values, FMDesc* form = nullptr,
        Window* window = nullptr, WMRecord* record = nullptr);

    Result show(std::int32_t record);  // to look at; a failure leaves the old one
    void start_new();
    void start_copy();                            // a new card with what this one shows
    Result edit(std::int32_t* holder = nullptr);  // takes the lock and reads the card again
    void leave();                                 // gives the lock back and forgets what was typed

    std::int32_t field_changed(Code field);  // 0, or why it is refused
    std::int32_t check();                    // what a save would answer
    // Writes the card and its notes. After a refusal everything stands as it was: text, lock and state.
    Result save();

    CardState state() const { return now; }
    std::int32_t id() const { return card.id(); }

    std::string notes() const;  // UTF-8
    void set_notes(std::string text);
    bool changed_outside_form() const { return new_notes || logic->changed || logic->copied; }
    bool has_notes() const;

    // Fields that hold a code, and the archives that know it.
    const std::map<Code, std::vector<Code>>& code_fields() const { return looked_up; }

    const archinfo& archive;
    std::unique_ptr<CardLogic> logic;

private:
    void to_form(bool copy);
    void to_card();
    void shown();
    std::string notes_key() const;
    std::int32_t arch_check_zrtcard();
    Result write();
    Result write_notes(std::string_view stored);
    std::int32_t check_code(Code field) const;

    Card card;
    std::map<Code, std::vector<Code>> looked_up;
    RecordLock lock;
    CardState now = CardState::empty;
    std::optional<std::string> new_notes;
};

}

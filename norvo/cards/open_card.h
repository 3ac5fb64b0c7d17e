// A card that someone looks at or works on: its record, its lock, its rules, and the way to a safe save. A
// program fills and saves one without a window as a person would:
//
//   OpenCard split(*getnamedarchinfo(DBDR::code));
//   split.start_new();
//   split.logic->set(DBDR::DRCD, "SEDE");
//   split.logic->rows().add().set(DBRH::RHCC, "NORD");
//   if (const std::int32_t refusal = split.check()) ...
//   const Result saved = split.save();
#pragma once

#include "norvo/cards/card.h"
#include "norvo/cards/card_forms.h"
#include "norvo/cards/named_codes.h"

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
    bool is_held() const { return record != 0; }

private:
    Code archive = 0;
    std::int32_t record = 0;
};

bool holds_the_same(Card& one, Card& other);

enum class CardState { empty, viewing, adding, editing };

class OpenCard {
public:
    explicit OpenCard(const archinfo& archive);

    void attach(CardHolder& holder, Window* window, WMRecord* record);  // once its forms are open
    const CardForms& forms() const { return *sheet; }

    Result show(std::int32_t record);                     // to look at; a failure leaves the old one
    void show_as_given(std::span<const std::byte> head);  // what a stored card like this would look like
    // `fill` may set values and rows before it is shown.
    void start_new(int type = 0, const std::function<void()>& fill = {});  // 0: of the type it has
    void start_copy();                            // a new card with what this one shows
    Result edit(std::int32_t* holder = nullptr);  // takes the lock and reads the card again
    // In a new session. A card that others have changed meanwhile isn't locked, and can't be saved any more.
    void lock_again();
    void leave();  // gives the lock back and forgets what was typed

    std::int32_t field_changed(Code field);  // 0, or why it is refused
    std::int32_t lock_of(Code field) const;  // 0, or what somebody hears who would type into it
    void settle();                           // totals, after the rows were changed from outside their rules
    using Passes = std::function<bool(std::int32_t warning)>;
    // What a save would answer. It goes on behind the warnings that `passes` accepts, each asked once.
    std::int32_t check(const Passes& passes = {});
    // Writes the card and its notes. After a refusal everything stands as it was: text, lock and state.
    Result save();
    // Both, for who holds a transaction: nobody else writes between them, and the write is its own check.
    Result check_and_save(const Passes& passes);

    CardState state() const { return now; }
    std::int32_t id() const { return card.id(); }
    std::int64_t known_number() const;  // typed, as a price list's, or given by the database

    std::string notes() const;  // UTF-8
    void set_notes(std::string text);
    bool changed_outside_form() const;
    bool has_notes() const;

    const archinfo& archive;
    std::unique_ptr<CardLogic> logic;
    // Has the last word on the card as it goes to the database: for who knows more of it than its forms have.
    std::function<void(Card&)> completes;

private:
    void take_type(int type);
    void lock_fields();  // that the user may not change
    void start_over();
    void to_form();
    void to_card();
    void shown();
    void keep_locked_values();
    std::string notes_key() const;
    std::int32_t arch_check_zrtcard();
    std::int32_t note_refusal(Result by_database);
    std::optional<NamedCode> code_deleted_since();
    Result learn_fate();
    Result write();
    Result write_notes(std::string_view stored);
    Result take_in_others();
    void type_over_others();
    Card typed_over(const Card& head);
    enum class DatabaseCheck { now, by_the_write };
    std::int32_t refusal_of_save(const Passes& passes, DatabaseCheck whole = DatabaseCheck::now);
    std::int32_t goes_back(std::int32_t refusal);  // to the person, if there is one
    std::int32_t check_required();
    std::int32_t check_rows(const std::function<bool(std::int32_t)>& passes);
    std::int32_t check_gaps(const std::function<bool(std::int32_t)>& passes);

    std::vector<Kt2DataItem> locked_values;  // that the user may not change
    Card card;
    Card as_read;                    // when its changes began
    std::optional<Card> of_others;   // as they have changed it since, where the logic's figures follow
    std::vector<Code> typed_fields;  // each once, the last one typed at the end
    std::unique_ptr<CardForms> sheet;
    RecordLock lock;
    CardState now = CardState::empty;
    std::optional<std::string> new_notes;
    std::int32_t lost_write = 0;  // a save that the server never answered
};

}

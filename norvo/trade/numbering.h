// Documents and orders take their numbers from their type, one workstation at a time.
//
//     TypeLock lock;
//     if (const Result taken = getlock_td_num(type, lock); !taken.ok()) ...
//     print with lock.next_number(); then, in the transaction that writes the document, lock.store(...)
#pragma once

#include "database/filed.h"
#include "database/records.h"
#include "kt4/base/date.h"
#include "kt4/base/error.h"
#include "norvo/cards/open_card.h"
#include "norvo/trade/trade_fields.h"
#include "records/TBTD.h"
#include "rules/document_kind.h"

#include <functional>
#include <list>

namespace norvo {

using DocumentType = RecordView<TBTD::Stored>;

using rules::kind_of;
// The company's first type of these kinds; one that only counts for others comes last.
std::string first_type(rules::DocumentKind from, rules::DocumentKind to);

// The numbers of a type, or of the one that it borrows them from; held until it is released or ends.
class TypeLock {
public:
    enum class For { many, one_document };  // colleagues get them back as soon as that one is stored

    explicit TypeLock(For use = For::many)
        : use(use)
    {
    }
    ~TypeLock() { release(); }
    TypeLock(const TypeLock&) = delete;
    TypeLock& operator=(const TypeLock&) = delete;

    Result take(std::string_view type);
    void release();

    std::int32_t next_number() const;
    Result check_date(DayNumber date) const;  // refuses one before the last that the type had when taken
    // Each only when it is later than the stored one. Refused once a colleague has deleted the last document,
    // or taken the next number. After a transaction that failed, release the lock.
    Result store(std::int32_t number, DayNumber date);
    // Why it would be refused, for a document that fails before it.
    Result check_next() const { return check_next(record_by_id<TBTD::Stored>(counter.id)); }

    // For another card that the document changes. A lock within a transaction would end before its writes can
    // be seen: this one lasts until the next document, or until the numbers are free.
    RecordLock& also_held() { return others.emplace_back(); }
    void release_others() { others.clear(); }

private:
    Result lock(std::string_view type);
    Result check_next(const Found<TBTD::Stored>& now) const;

    const For use;
    Filed<TBTD::Stored> counter;
    DayNumber earliest_date = 0;
    std::int32_t stored_number = 0;
    std::list<RecordLock> others;
};

// The question of a confirmation, asked while the numbers are held: all others wait for its answer. 0 is a
// yes, `cancelled` a no. When nobody has answered for two minutes it ends with a refusal, once somebody
// waits.
Result ask_to_confirm(std::string_view question, std::string_view verb = "&Conferma");
// A print with the numbers that are held, and what is to be read or answered before it: their windows end in
// the same way. Return is a no.
Result print_numbered(const std::function<Result()>& print);
Result tell_before_print(std::string_view text);
Result ask_before_print(std::string_view question, std::string_view verb);
// A choice in place of a question: Return takes the first verb, Escape the other, which is `cancelled`.
Result choose_before_print(std::string_view question, std::string_view doing, std::string_view leaving);

// The type that counts for this one: itself, or the one that it borrows its numbers from.
Found<TBTD::Stored> counter_of(std::string_view code, bool of_previous_year);

struct LastIssued {
    std::int32_t number = 0;
    DayNumber date = 0;
};
LastIssued last_issued(std::string_view type);

// A document that was numbered elsewhere, or before an older copy took the archive's place. With the suffix
// of its type it is of the series that is counted here, and the next one comes behind it.
struct IssuedNumber {
    std::string type;
    std::string suffix;
    LastIssued issued;
    bool previous_year = false;
};
// The type's counter that has to follow; 0: none has.
std::int32_t counter_behind(const IssuedNumber& document);
Result count_on_behind(const IssuedNumber& document);  // refused while somebody takes numbers of it

// What a type proposes to a head: number, suffix, causal and reason. The number is taken only at the
// confirmation.
void take_type(TradeHead head);
// What is copied, or a template, may have last year's. It stays where the type has none, and in last year.
void take_suffix_of_type(TradeHead head);
Result df_chk_lastdate(TradeHead head);

}

// While another workstation has the type, it waits under an alert: `cancelled` when the person gives up.
inline Result getlock_td_num(std::string_view type, norvo::TypeLock& lock)
{
    return lock.take(type);
}
// For work that has written its documents already. Number 0 only releases.
Result upd_unlock_td_num(norvo::TypeLock& lock, std::int32_t number, DayNumber date);
// The layout that its documents are printed with: its own, or the usual one of its kind.
Code get_printlayout_from_tbtd(norvo::DocumentType type);

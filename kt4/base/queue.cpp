#include "kt4/base/queue.h"

#include <utility>

using Guard = std::lock_guard<Kt2CriticalSection>;

Kt2CriticalSection& queue_section()
{
    static Kt2CriticalSection section;
    return section;
}

void QUEAdd(QUEHeader& queue, QUEElement& element)
{
    const Guard guard(queue_section());
    element.next = nullptr;
    (queue.tail ? queue.tail->next : queue.head) = &element;
    queue.tail = &element;
    ++queue.count;
}

void QUEAddFirst(QUEHeader& queue, QUEElement& element)
{
    const Guard guard(queue_section());
    element.next = queue.head;
    queue.head = &element;
    if (!queue.tail)
        queue.tail = &element;
    ++queue.count;
}

Result QUERemove(QUEHeader& queue, QUEElement& element)
{
    const Guard guard(queue_section());
    QUEElement* before = nullptr;
    for (QUEElement* at = queue.head; at; before = std::exchange(at, at->next)) {
        if (at != &element)
            continue;
        (before ? before->next : queue.head) = element.next;
        if (queue.tail == &element)
            queue.tail = before;
        element.next = nullptr;
        --queue.count;
        return 0;
    }
    return not_found;
}

QUEElement* QUERemoveFirst(QUEHeader& queue)
{
    const Guard guard(queue_section());
    QUEElement* first = queue.head;
    if (first)
        ignore(QUERemove(queue, *first), "the first is always there");
    return first;
}

QUEElement* QUENextElem(const QUEHeader& queue, const QUEElement* element)
{
    const Guard guard(queue_section());
    return element ? element->next : queue.head;
}

QUEElement* QUESteal(QUEHeader& to, QUEHeader& from)
{
    const Guard guard(queue_section());
    to = std::exchange(from, {});
    return to.head;
}

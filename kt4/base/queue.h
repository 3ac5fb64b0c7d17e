// Queues of records that carry their own link, so that joining and leaving never need memory. One lock guards
// all queues.
#pragma once

#include "kt4/base/lock.h"

struct QUEElement {
    QUEElement* next = nullptr;
};

struct QUEHeader {
    QUEElement* head = nullptr;
    QUEElement* tail = nullptr;
    int count = 0;
};

// Held around a walk of several calls while other threads may change the queue.
Kt2CriticalSection& queue_section();

void QUEAdd(QUEHeader& queue, QUEElement& element);  // at the end
void QUEAddFirst(QUEHeader& queue, QUEElement& element);
Result QUERemove(QUEHeader& queue, QUEElement& element);  // not_found when it isn't there
QUEElement* QUERemoveFirst(QUEHeader& queue);
QUEElement* QUENextElem(const QUEHeader& queue, const QUEElement* element);  // after none comes the first
inline QUEElement* QUEGetFirst(const QUEHeader& queue)
{
    return QUENextElem(queue, nullptr);
}
QUEElement* QUESteal(QUEHeader& to, QUEHeader& from);  // all of them; answers the first

#include "kt4/base/lock.h"

Result Kt4ThreadCreate(pthread_t& thread, ThreadProcedure procedure, void* argument)
{
    const int error = procedure ? pthread_create(&thread, nullptr, procedure, argument) : EINVAL;
    switch (error) {
    case EINVAL:
        return thread_error::bad_argument;
    case EAGAIN:
        return thread_error::no_resources;
    default:
        return -error;
    }
}

Result Kt4ThreadCancel(pthread_t thread)
{
    return -pthread_cancel(thread);
}

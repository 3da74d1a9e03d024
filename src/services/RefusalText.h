#pragma once

#include "services/ServiceApi.h"

// The service has answered, and didn't do it. After any other failure nobody knows.
bool isRefusal(const ApiReply &reply);

// What the service says of a refusal, where it has words for people; its codes are not.
QString refusalText(const ApiReply &reply, const QString &otherwise);

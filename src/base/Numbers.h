#pragma once

#include <QStringView>

#include <algorithm>
#include <optional>

// A whole number of 64 bits as people and the service write it: with white space around it and a sign, in the digits of
// any script (an Arabic keyboard types ٩٠). Nothing for any other text.
std::optional<qint64> readWholeNumber(QStringView text);

// The size of a file: "1.5 KB"
QString formatByteSize(qint64 bytes);

// The bounds may come in either order, as they do where a window gets too small.
template <typename T>
T clampBetween(T value, std::type_identity_t<T> one, std::type_identity_t<T> other)
{
    return std::clamp(value, std::min(one, other), std::max(one, other));
}

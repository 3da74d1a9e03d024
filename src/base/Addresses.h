// Rules for web addresses given as text.
#pragma once

#include <QList>
#include <QString>
#include <QUrl>

using AddressPairs = QList<std::pair<QString, QString>>;

// What a person wrote as a web address, with "https://" before it if he left that out. Some keyboards make it "Https://".
QString withWebScheme(const QString &text);

// Adds the pairs to the address's query, each encoded for itself.
QString withQuery(const QString &address, const AddressPairs &pairs);

// The text with every address in it cut at its query, where tokens travel. For logs and messages.
QString withoutQueries(const QString &text);

// Whether a secret may be sent there: https, or this computer.
bool isSecureAddress(const QUrl &address);

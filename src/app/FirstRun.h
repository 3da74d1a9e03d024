// The first screens of a first run: the user chooses his language and accepts
// the terms.
#pragma once

#include "base/AppWide.h"
#include "base/Task.h"
#include "ui/Ui.h"

class Preferences;

class FirstRun : public QObject, public AppWide<FirstRun>
{
    Q_OBJECT
    QML_ELEMENT
    QML_SINGLETON
    Q_PROPERTY(QString selectedLanguage READ selectedLanguage NOTIFY changed)
    Q_PROPERTY(bool termsAccepted READ termsAccepted WRITE setTermsAccepted NOTIFY changed)
    Q_PROPERTY(bool canContinue READ canContinue NOTIFY changed)

public:
    FirstRun(const Ui &ui, Preferences &preferences, QObject *parent = nullptr);

    // "ar", "en" or "fr"; empty until one is chosen.
    QString selectedLanguage() const { return m_selectedLanguage; }
    bool termsAccepted() const { return m_termsAccepted; }
    bool canContinue() const { return !m_selectedLanguage.isEmpty() && m_termsAccepted; }

    // Changes the interface's language at once.
    Q_INVOKABLE void selectLanguage(const QString &code);
    void setTermsAccepted(bool accepted);

    // Both remember the choice and open the home screen.
    Q_INVOKABLE void continueFromLanguageScreen();
    Q_INVOKABLE void acceptTerms(); // for the page that asks for nothing but the terms

Q_SIGNALS:
    void changed();

private:
    Task<> storeAndGoHome(QStringList flags);

    const Ui &m_ui;
    Preferences &m_preferences;
    QString m_selectedLanguage;
    bool m_termsAccepted = false;
    Scope m_flows;
};

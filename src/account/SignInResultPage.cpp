#include "SignInResultPage.h"

#include "base/Assets.h"

#include <QFile>

namespace {

const char page[] = R"(<!DOCTYPE html>
<html lang="ar" dir="rtl">
<head>
<meta charset="utf-8">
<meta name="viewport" content="width=device-width">
<title>Tavu - تسجيل الدخول</title>
<style>
  body { margin: 0; min-height: 100vh; display: grid; place-items: center; background: #f3f4f8;
         font-family: "Segoe UI", Tahoma, "Noto Sans Arabic", sans-serif; text-align: center; }
  main { width: min(360px, 80vw); padding: 36px 28px 28px; border-radius: 24px; background: #fff;
         box-shadow: 0 12px 40px rgba(30, 27, 75, .12); overflow: hidden; }
  .logo { height: 56px; font: 800 32px/56px "Segoe UI", sans-serif; letter-spacing: 4px; color: #6d28d9; }
  hr { margin: 24px 0; border: 0; border-top: 1px solid #e5e7eb; }
  .status { width: 72px; height: 72px; margin: 0 auto 20px; border-radius: 50%; font-size: 36px; line-height: 72px; }
  .success { color: #059669; background: #ecfdf5; }
  .error { color: #dc2626; background: #fef2f2; }
  h1 { margin: 0 0 12px; font-size: 19px; line-height: 1.6; background: none; }
  p { margin: 0 0 24px; font-size: 14px; color: #6b7280; }
  .bar { width: 100%; height: 4px; border-radius: 2px; background: #1976d2; animation: shrink 3s linear forwards; }
  @keyframes shrink { to { width: 0; } }
</style>
</head>
<body>
<main>
  %logo%
  <hr>
  <div class="status %kind%">%icon%</div>
  <h1 class="%kind%">%message%</h1>
  <p>يمكنك إغلاق هذه النافذة والعودة للتطبيق</p>
  <div class="bar"></div>
</main>
<script>setTimeout(() => window.close(), 3500)</script>
</body>
</html>
)";

QString logo()
{
    QFile file(assets::path("images/logo-primary.png"));
    if (!file.open(QFile::ReadOnly))
        return "<div class=\"logo\">TAVU</div>";
    return QString("<img class=\"logo\" alt=\"Tavu\" src=\"data:image/png;base64,%1\">")
        .arg(QLatin1String(file.readAll().toBase64()));
}

} // namespace

QByteArray signInResultPage(const QString &message, SignInResultKind kind)
{
    const bool isError = kind == SignInResultKind::Failed;
    return QString::fromUtf8(page)
        .replace("%logo%", logo())
        .replace("%kind%", isError ? "error" : "success")
        .replace("%icon%", isError ? "✕" : "✓")
        .replace("%message%", message.toHtmlEscaped())
        .toUtf8();
}

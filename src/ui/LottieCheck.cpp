#include "LottieCheck.h"

#include "PictureFile.h"
#include "base/Json.h"

#include <QCryptographicHash>
#include <QMutex>

#include <array>
#include <charconv>
#include <cmath>

namespace {

constexpr double mostLayers = 10'000; // with the copies that repeaters make
constexpr double mostShapes = 100'000;
constexpr int deepest = 50;
constexpr double longestSeconds = 300;
constexpr double shortestDash = 0.5;
constexpr qint64 mostPixels = 4'000'000; // of all pictures in the file together, as each is drawn again for every frame
constexpr double largestNumber = 20'000; // beyond 30'000, lines begin to take minutes to draw

// Lottie's names are short. Of the file: "w" and "h" size, "fr" frames per second, "ip" and "op" first and last frame.
// Of a shape: "ty" kind, "it" the shapes in a group, "d" dashes, "c" a repeater's copies. Of an animated property: "k"
// its value or its key frames, each of which goes from "s" to "e". Of a picture: "u" its folder, "p" its file's name or
// its data, "e" whether it is data.

// How much work a part of the file makes for the library.
struct Amount {
    double layers = 0;
    double shapes = 0;

    Amount &operator+=(const Amount &more)
    {
        layers += more.layers;
        shapes += more.shapes;
        return *this;
    }
    Amount times(double copies) const { return {copies * (layers + 1), copies * (shapes + 1)}; }
    bool isTooMuch() const { return layers > mostLayers || shapes > mostShapes; }
};

constexpr Amount tooMuch{mostLayers + 1, mostShapes + 1};

// All values that an animated property takes.
QList<double> valuesOf(const QJsonValue &property)
{
    const QJsonValue value = property.isObject() ? property["k"] : property;
    if (!value.isArray())
        return {value.toDouble()};
    QList<double> values;
    for (const QJsonValue entry : value.toArray()) {
        if (!entry.isObject()) {
            values << entry.toDouble();
            continue;
        }
        for (const char *end : {"s", "e"}) {
            if (const QJsonValue there = entry[QLatin1String(end)]; !there.isUndefined())
                values << valuesOf(there);
        }
    }
    return values;
}

class Counter
{
public:
    explicit Counter(const QJsonObject &file)
    {
        for (const QJsonValue asset : file["assets"].toArray())
            m_compositions.insert(asset["id"].toVariant().toString(), asset["layers"].toArray());
    }

    Amount layers(const QJsonArray &layers)
    {
        Amount amount;
        if (++m_depth > deepest)
            amount = tooMuch;
        for (const QJsonValue layer : layers) {
            if (amount.isTooMuch())
                break;
            amount += {1, 0};
            amount += shapes(layer["shapes"].toArray());
            if (layer.toObject().contains("refId"))
                amount += composition(layer["refId"].toVariant().toString());
        }
        --m_depth;
        return amount;
    }

private:
    // A composition that contains itself would never end.
    Amount composition(const QString &id)
    {
        if (const auto known = m_counted.constFind(id); known != m_counted.constEnd())
            return *known;
        m_counted.insert(id, tooMuch);
        return *m_counted.insert(id, layers(m_compositions.value(id)));
    }

    Amount shapes(const QJsonArray &list)
    {
        Amount amount;
        if (++m_depth > deepest)
            amount = tooMuch;
        for (const QJsonValue shape : list) {
            const QString kind = shape["ty"].toString();
            if (kind == "rp") { // copies all that stands before it
                double most = 1;
                for (const double copies : valuesOf(shape["c"]))
                    most = std::max(most, copies);
                amount = amount.times(most);
            } else {
                amount += {0, 1};
                amount += shapes(shape["it"].toArray());
            }
            if (amount.isTooMuch() || !hasHarmlessDashes(shape["d"]))
                amount = tooMuch;
        }
        --m_depth;
        return amount;
    }

    // A long line of tiny dashes takes as long to draw as many layers, and dashes of negative length never end.
    static bool hasHarmlessDashes(const QJsonValue &dashes)
    {
        for (const QJsonValue part : dashes.toArray()) {
            if (part["n"] == "o") // the offset at which the dashes begin, which may have either sign
                continue;
            const QList<double> lengths = valuesOf(part["v"]);
            if (std::ranges::any_of(lengths, [](double length) { return length != 0 && length < shortestDash; }))
                return false;
        }
        return true;
    }

    QHash<QString, QJsonArray> m_compositions;
    QHash<QString, Amount> m_counted;
    int m_depth = 0;
};

// Only pictures inside the file are allowed. They are decoded and written again, as the library reads them with less
// care than Qt. Nothing when they are too large.
std::optional<QJsonArray> harmlessAssets(const QJsonArray &assets)
{
    QJsonArray harmless;
    qint64 pixels = 0;
    for (const QJsonValue entry : assets) {
        QJsonObject asset = entry.toObject();
        asset["id"] = asset["id"].toVariant().toString(); // the same text as when its size was counted
        if (asset.contains("p")) {
            const QByteArray data = asset["p"].toString().toLatin1();
            asset.remove("u");
            asset.remove("p");
            const PictureWish whole{.size = {4096, 4096}, .cover = false};
            const QImage image = PictureFile(QByteArray::fromBase64(data.mid(data.indexOf(',') + 1)), whole).next();
            pixels += qint64(image.width()) * image.height();
            if (pixels > mostPixels)
                return std::nullopt;
            if (data.startsWith("data:") && !image.isNull()) {
                QBuffer png;
                image.save(&png, "PNG", 100); // the least compressed, and so the fastest
                asset["p"] = "data:image/png;base64," + QString::fromLatin1(png.data().toBase64());
                asset["e"] = 1;
            }
        }
        harmless << asset;
    }
    return harmless;
}

void write(const QJsonValue &value, QByteArray &text);

void writeName(const QString &name, QByteArray &text)
{
    const bool isPlain = std::ranges::all_of(name, [](QChar letter) { return letter >= u'a' && letter <= u'z'; });
    text += isPlain ? '"' + name.toLatin1() + '"' : encodeJson(name);
}

void writeList(const QJsonArray &list, QByteArray &text)
{
    text += '[';
    for (const QJsonValue entry : list) {
        write(entry, text);
        text += ',';
    }
    if (text.endsWith(','))
        text.chop(1);
    text += ']';
}

// The library needs a shape's kind before its other values, while Qt sorts them by name.
void writeObject(const QJsonObject &object, QByteArray &text)
{
    const auto writeEntry = [&text](const QString &name, const QJsonValue &entry) {
        writeName(name, text);
        text += ':';
        write(entry, text);
        text += ',';
    };
    text += '{';
    if (object.contains("ty"))
        writeEntry("ty", object["ty"]);
    for (auto entry = object.begin(); entry != object.end(); ++entry) {
        if (entry.key() != "ty")
            writeEntry(entry.key(), entry.value());
    }
    if (text.endsWith(','))
        text.chop(1);
    text += '}';
}

void write(const QJsonValue &value, QByteArray &text)
{
    if (value.isObject()) {
        writeObject(value.toObject(), text);
    } else if (value.isArray()) {
        writeList(value.toArray(), text);
    } else if (value.isDouble()) { // by far the most frequent kind
        std::array<char, 32> digits;
        const double number = std::clamp(value.toDouble(), -largestNumber, largestNumber);
        const auto written = std::to_chars(digits.begin(), digits.end(), number);
        text.append(digits.data(), written.ptr - digits.data());
    } else {
        text += encodeJson(value);
    }
}

} // namespace

static CheckedLottie check(const QByteArray &file)
{
    QJsonObject content = QJsonDocument::fromJson(file).object();
    const double frames = content["op"].toDouble() - content["ip"].toDouble();
    const double seconds = frames / content["fr"].toDouble();
    const bool hasSize = content["w"].toDouble() >= 1 && content["h"].toDouble() >= 1;
    if (!hasSize || frames < 1 || !(seconds > 0 && seconds <= longestSeconds))
        return {};
    if (Counter(content).layers(content["layers"].toArray()).isTooMuch())
        return {};
    const auto assets = harmlessAssets(content["assets"].toArray());
    if (!assets)
        return {};
    content["assets"] = *assets;
    CheckedLottie checked{.length = Clock::Duration(std::llround(seconds * 1000))};
    write(content, checked.text);
    return checked;
}

CheckedLottie checkLottie(const QByteArray &file)
{
    // The latest result is kept: a gift is first asked for its length and then drawn, often in two sizes.
    static QMutex mutex;
    static QByteArray latestSum;
    static CheckedLottie latest;
    const QByteArray sum = QCryptographicHash::hash(file, QCryptographicHash::Sha256);
    {
        const QMutexLocker lock(&mutex);
        if (sum == latestSum)
            return latest;
    }
    const CheckedLottie checked = check(file);
    const QMutexLocker lock(&mutex);
    latestSum = sum;
    return latest = checked;
}

// A sprite blurred along y only; the parameters are those of gaussian_Blur.
uniform vec2 resolution;
uniform float blurRadius;
uniform float sampleNum;
uniform vec2 pictureSize;

const int MOST = 16;

void main() {
    float pixel = 1.0 / max(resolution.y, pictureSize.y);
    float steps = clamp(ceil(sampleNum), 1.0, float(MOST));
    vec4 sum = vec4(0.0);
    float weights = 0.0;
    for (int x = -MOST; x <= MOST; x++) {
        if (abs(float(x)) > steps) continue;
        float way = float(x) / steps;
        float weight = exp(-2.0 * way * way);
        sum += texture2D(picture, spot + vec2(0.0, way * blurRadius * pixel)) * weight;
        weights += weight;
    }
    gl_FragColor = sum / weights * color;
}

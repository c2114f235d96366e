// A blurred sprite: blurRadius is how far the blur reaches in pixels, sampleNum how many steps it takes on
// each side. `resolution` is the size of the sprite; a frame of a sheet is blurred by the sheet's pixels.
uniform vec2 resolution;
uniform float blurRadius;
uniform float sampleNum;
uniform vec2 pictureSize;

const int MOST = 8;

void main() {
    vec2 pixel = 1.0 / max(resolution, pictureSize);
    float steps = clamp(ceil(sampleNum), 1.0, float(MOST));
    vec4 sum = vec4(0.0);
    float weights = 0.0;
    for (int x = -MOST; x <= MOST; x++) {
        if (abs(float(x)) > steps) continue;
        for (int y = -MOST; y <= MOST; y++) {
            if (abs(float(y)) > steps) continue;
            vec2 way = vec2(float(x), float(y)) / steps;
            float weight = exp(-2.0 * dot(way, way));
            sum += texture2D(picture, spot + way * blurRadius * pixel) * weight;
            weights += weight;
        }
    }
    gl_FragColor = sum / weights * color;
}
